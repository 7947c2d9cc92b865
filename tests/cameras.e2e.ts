/*
 * Drives two simulated cameras from end to end: requests go in over the program's event bridge or
 * a page's media API, and the tests check the answers and events that come back. Fixtures turn
 * product names into device ids, which the tests pass on with their requests. Through
 * `program.simulate` a test causes what lies outside the program, such as a refusal, an unplugged
 * camera or a crashed window. The steps of a test build on one another, because later reads expect
 * values that earlier steps stored, so they can't be reordered freely.
 */
import {
  EventsDescriptor,
  EventsDescriptorControls,
  HybridSettingsEvents,
  RoomBoundaryEvents,
  settings,
  UpdatesEvents,
  VideoModeEvents,
  videoSettingsMethod as method,
  VideoStreamingEvents,
  WhiteboardEvents,
} from '@shared/events';
import {
  CameraControl,
  enumPTZPreset,
  enumStreamRequest,
  enumStreamType,
  type RoomBoundaryTemplate,
  WindowType,
} from '@shared/models';
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Bridge } from './support/bridge';
import { expect, pageOf, test as base } from './support/program';

interface Cameras {
  idOf(name: string): Promise<string>;
  /** Served by the device SDK. */
  roomCamera: string;
  /** Served by the camera API. */
  deskCamera: string;
}

const test = base.extend<Cameras>({
  // Hands out a function instead of a value, so that both camera fixtures can look up their own
  // name with the same waiting logic.
  idOf: async ({ bridge }, use) => {
    await use(async (name) => {
      const find = async () => {
        const devices = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
        // A device that is listed without a firmware version counts as not found yet, so no test
        // starts on a half-known device. The name has to match exactly.
        return devices.find((one) => one.deviceName === name && one.firmwareVersion)?.deviceId;
      };
      // The poll only waits and gives no value back, which is why `find` runs once more for the
      // id.
      await expect.poll(find).toBeDefined();
      return (await find())!;
    });
  },
  roomCamera: async ({ idOf }, use) => use(await idOf('Morva Vidora 50')),
  deskCamera: async ({ idOf }, use) => use(await idOf('Morva Vidora 20')),
});
// The two cameras come from different simulations. Later calls therefore address the room camera
// under 'devices' with a numeric id, and the desk camera under 'cameras' with the id as it is.
test.use({ env: { SIMULATED_DEVICES: 'vidora-50', SIMULATED_CAMERAS: 'vidora-20' } });

test('a room camera holds what it was told, and a refusal is told', async ({
  program,
  bridge,
  roomCamera: id,
}) => {
  // All these commands share one channel and differ in the method they name. The answer is a list
  // that starts with a success flag; a getter puts its value after it.
  const steer = (what: method, argument?: unknown) =>
    bridge.invoke(settings.VideoSettings, id, what, argument);
  const turned = { pan: 12, tilt: -3 };
  const image = { brightness: 90, contrast: 80, saturation: 70, sharpness: 60 };

  expect(await steer(method.setPanTiltAsync, turned)).toEqual([true]);
  // This channel has no success flag: an empty list is the good answer.
  expect(await bridge.invoke(VideoModeEvents.SetZoom, id, 2.5)).toEqual([]);
  // The preset is stored at pan 12 and tilt -3, then the camera is turned to 0/0. When 12/-3 is
  // read afterwards, it can only come from applying the preset. Zoom isn't moved in between, so
  // the 2.5 below shows just that it was kept.
  expect(await steer(method.storePTZPresetAsync, enumPTZPreset.PRESET2)).toEqual([true]);
  expect(await steer(method.setPanTiltAsync, { pan: 0, tilt: 0 })).toEqual([true]);
  expect(await steer(method.applyPTZPresetAsync, enumPTZPreset.PRESET2)).toEqual([true]);
  expect(await steer(method.getPanTiltAsync)).toEqual([true, turned]);
  expect(await steer(method.getPtzDataAsync)).toMatchObject([
    true,
    [{ currentValue: 12 }, { currentValue: -3 }, { currentValue: 2.5 }],
  ]);

  // One request carries four values, and contrast is read back through its own getter to show that
  // the combined request reached the single setting.
  expect(await steer(method.setImageSettingsDataAsync, image)).toEqual([true]);
  expect(await steer(method.getContrastLevelAsync)).toEqual([true, 80]);

  const corner = (x: number, y: number) => ({ x, y });
  // No two corners share an x or a y, so corners that get mixed up on the way would fail the
  // comparison.
  const board = {
    topLeft: corner(100, 200),
    topRight: corner(900, 210),
    bottomRight: corner(910, 700),
    bottomLeft: corner(90, 690),
  };
  expect(await bridge.invoke(WhiteboardEvents.SetWhiteboardPosition, id, board)).toEqual([]);
  expect(await bridge.invoke(WhiteboardEvents.GetWhiteboardPosition, id)).toEqual([board]);
  expect(await bridge.invoke(VideoModeEvents.SetPip, id, true)).toEqual([]);
  expect(await bridge.invoke(VideoModeEvents.GetPip, id)).toEqual([true]);

  // Only the contrast setter is made to fail, yet the combined request has to answer false: one
  // refused part is enough to refuse the whole.
  await program.simulate('devices', 'failNext', Number(id), 'setContrastLevelAsync');
  expect(await steer(method.setImageSettingsDataAsync, { ...image, brightness: 10 })).toEqual([false]);
  expect(await steer(method.getSaturationLevelAsync)).toEqual([true, 70]);
});

test('a desk camera keeps what was saved, and a refusal is told', async ({
  program,
  bridge,
  deskCamera: id,
}) => {
  // The first element of the answer is skipped; the second is the list of controls. The result is
  // undefined if zoom isn't among them.
  const zoom = async () => {
    const [, ptz] = await bridge.invoke(HybridSettingsEvents.InitSliderData, id);
    return ptz.find(({ control }) => control === CameraControl.ZOOM)?.currentValue;
  };
  const setZoom = (value: number) =>
    bridge.invoke(HybridSettingsEvents.SetSliderValue, id, CameraControl.ZOOM, value);

  expect(await setZoom(250)).toEqual([true]);
  // What is saved here is 250. The 300 that follows is applied but not saved, and the difference
  // shows after the camera has been unplugged.
  expect(await bridge.invoke(EventsDescriptorControls.CONTORLS_PTZ_SAVE, id)).toEqual([true]);
  expect(await setZoom(300)).toEqual([true]);
  expect(await zoom()).toBe(300);
  await program.simulate('cameras', 'failNext', id, 'setCameraControl');
  expect(await setZoom(350)).toEqual([false]);

  await program.simulate('cameras', 'detach', id);
  // The attach is passed as a function for `hears` to run. Done beforehand, the event could be
  // over before anybody listened.
  await bridge.hears(EventsDescriptor.DeviceAttached, () =>
    program.simulate('cameras', 'attach', 'vidora-20'),
  );
  // The old id still reaches the camera after it was plugged in again, and zoom is at the saved
  // 250, not at the last applied 300.
  expect(await zoom()).toBe(250);
  // Restoring goes back to the defaults, not to the saved state: zoom becomes 100 although 250 was
  // saved.
  const [restored] = await bridge.invoke(EventsDescriptorControls.CONTORLS_PTZ_RESTORE, id);
  expect(restored!.map(({ name, currentValue }) => [name, currentValue])).toEqual([
    ['Pan', 0],
    ['Tilt', 0],
    ['Zoom', 100],
  ]);
});

test('a desk camera gets new firmware from the cloud', async ({ program, bridge, deskCamera: deviceId }) => {
  const camera = async () =>
    (await bridge.invoke(EventsDescriptor.RequestConnectedDevices)).find((one) => one.deviceId === deviceId);
  // The release has to be in the cloud before the check runs, or the check has nothing to find.
  await program.simulate('cloud', 'releaseFirmware', 'vidora-20', '1.5.0');
  await bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  const update = { deviceId, serialNumber: (await camera())!.serialNumber, firmVer: '1.5.0', options: [] };
  expect(await bridge.invoke(UpdatesEvents.UpdateFirmware, update)).toBe('');
  // The answer to the request is no proof of the update, so the version is polled on the device
  // itself. The optional chaining lets the poll go on while the camera is not listed.
  await expect.poll(async () => (await camera())?.firmwareVersion?.self).toBe('1.5.0');
});

test('two windows hand a stream over and back, and a window that crashes or closes loses it', async ({
  program,
  bridge: main,
  roomCamera: deviceId,
  page,
}) => {
  // As a constant tuple the pair can be spread into the typed requests below.
  const stream = [deviceId, enumStreamType.Main] as const;
  const request = (by: Bridge, preview: string) =>
    by.invoke(VideoStreamingEvents.RequestDeviceStream, ...stream, preview);
  expect(await request(main, 'small')).toBe(enumStreamRequest.READY);

  // Each round ends with the stream back at the main window, which the next round needs in order
  // to find it occupied again.
  for (const end of ['crashPage', 'closeWindow']) {
    await main.invoke(EventsDescriptor.OpenWindow, WindowType.PreviewPopout, true, false, undefined, {
      deviceId,
    });
    // The popout gets a bridge of its own, so its requests come from that window and not from the
    // main one.
    const popout = new Bridge(pageOf(page, WindowType.PreviewPopout));
    // Asking for an occupied stream doesn't take it. Only the explicit takeover below makes the
    // main window pause its 'small' preview.
    expect(await request(popout, 'large')).toBe(enumStreamRequest.OCCUPIED);
    const takeOver = () => popout.invoke(VideoStreamingEvents.AddDeviceStream, ...stream, 'large', true);
    expect(await main.hears(VideoStreamingEvents.PausePreviewStream, takeOver)).toEqual(['small', true]);

    // The window is opened anew in each round, so its id is looked up each time.
    const windows = await program.simulate<{ id: number; name: string }[]>('desktop', 'windows');
    const { id } = windows.find(({ name }) => name === WindowType.PreviewPopout)!;
    const goAway = () => program.simulate('desktop', end, id);
    // The popout never gives the stream back itself. The program has to notice that the window is
    // gone and tell the main window that its preview can go on.
    expect(await main.hears(VideoStreamingEvents.PreviewStreamReady, goAway)).toEqual(['small']);
  }
  expect(await main.invoke(VideoStreamingEvents.GetActiveStreamId, ...stream)).toBe('small');
});

test('a page finds the picture of a camera by its name, and the camera knows that it is shown', async ({
  program,
  bridge,
  deskCamera,
  mainWindow,
}) => {
  const window = mainWindow.locator('app-root');
  // Returns a handle to objects that stay in the page, because a track and a promise can't be
  // copied out. Later steps act on the same track through it.
  const film = (name: string) =>
    window.evaluateHandle(async (_body, label) => {
      const cameras = await navigator.mediaDevices.enumerateDevices();
      const { deviceId } = cameras.find((camera) => camera.label.startsWith(label))!;
      // `exact` makes the browser fail when this camera is missing instead of choosing another
      // one.
      const stream = await navigator.mediaDevices.getUserMedia({ video: { deviceId: { exact: deviceId } } });
      const video = Object.assign(document.createElement('video'), { srcObject: stream, muted: true });
      await video.play();
      const [track] = stream.getVideoTracks();
      // The listener is attached at once, so an end that comes before the test asks for it isn't
      // missed. Calling `stop()` on a track does not fire 'ended'; that's why the first picture is
      // checked by the program's event and the second by this promise.
      const ended = new Promise((resolve) => track.addEventListener('ended', () => resolve(true)));
      return { size: [video.videoWidth, video.videoHeight], track, ended };
    }, name);

  let picture = await film('Morva Vidora 50');
  // The two cameras deliver different heights, 540 and 1080, so a picture taken from the wrong one
  // would be noticed.
  expect(await picture.evaluate(({ size }) => size)).toEqual([1920, 540]);
  const used = EventsDescriptor.DeviceStreamingStatusUpdated;
  expect(await bridge.hears(used, () => picture.evaluate(({ track }) => track.stop()))).toMatchObject([
    expect.any(String),
    { isStreaming: false },
  ]);

  picture = await film('Morva Vidora 20');
  expect(await picture.evaluate(({ size }) => size)).toEqual([1920, 1080]);
  await program.simulate('cameras', 'detach', deskCamera);
  expect(await picture.evaluate(({ ended }) => ended)).toBe(true);

  await program.simulate('cameras', 'attach', 'vidora-20');
  // The camera is marked as streaming already, so the page's attempt to open it has to fail.
  await program.simulate('cameras', 'setStreaming', deskCamera, true);
  await expect(film('Morva Vidora 20')).rejects.toThrow('Could not start video source');
});

test('a room boundary travels in a file, and a damaged file changes nothing', async ({
  program,
  bridge,
  roomCamera: deviceId,
  page,
}) => {
  const file = join(program.home, 'rooms.json');
  const stored = () => bridge.invoke(RoomBoundaryEvents.GetAllRoomBoundaryTemplates);
  // Types the same path into the save and the open dialog, so the file that was exported is the
  // one that gets imported.
  const answerDialog = async (button: string) => {
    const dialog = page.getByRole('dialog');
    await dialog.getByLabel('Path').fill(file);
    await dialog.getByRole('button', { name: button }).click();
  };
  const boundary = { name: 'Meeting room', width: 320, depth: 450 };
  // Builds channel and argument together, so the same request can be spread into `invoke` when it
  // should succeed and into `failure` when it should not.
  const use = (roomBoundaryTemplate: RoomBoundaryTemplate) =>
    [
      RoomBoundaryEvents.SaveAndSetNewRoomBoundaryDefaultTemplate,
      { deviceId, roomBoundaryTemplate },
    ] as const;

  expect(await bridge.failure(...use({ ...boundary, width: 20 }))).toMatchObject({
    message: expect.stringContaining('not valid'),
  });
  // Saving also makes the template the default of this device, as the next request shows. Sending
  // the same boundary again is refused as a duplicate.
  const template = (await bridge.invoke(...use(boundary)))!;
  expect(await bridge.invoke(RoomBoundaryEvents.GetRoomBoundaryDefaultTemplate, { deviceId })).toEqual(
    template,
  );
  expect(await bridge.failure(...use(boundary))).toMatchObject({ message: 'Template already defined' });

  // Not awaited here, since the request stays open until the dialog is answered; awaiting it first
  // would block the test.
  const exporting = bridge.invoke(RoomBoundaryEvents.ExportRoomBoundaryTemplates, {
    roomBoundaryTemplates: [template],
  });
  await answerDialog('Save');
  expect(await exporting).toBe(true);
  // The store is emptied, so whatever is found in it later must come from the file.
  expect(
    await bridge.invoke(RoomBoundaryEvents.DeleteRoomBoundaryTemplate, { templateId: template.id! }),
  ).toEqual([]);

  const choosing = bridge.invoke(RoomBoundaryEvents.ImportRoomBoundaryTemplatesBrowseFile);
  await answerDialog('Open');
  const chosen = { filePath: await choosing };
  const content = await readFile(file, 'utf8');
  // Turns `"width": 320` into `"width": "320"`. The file is still valid JSON, so it is the check
  // of the types that has to reject it.
  await writeFile(file, content.replace(/("width": ?)320/, '$1"320"'));
  expect(await bridge.failure(RoomBoundaryEvents.ParseImportFile, chosen)).toMatchObject({
    message: 'Invalid or empty file.',
  });
  expect(await stored()).toEqual([]);

  await writeFile(file, content);
  const found = await bridge.invoke(RoomBoundaryEvents.ParseImportFile, chosen);
  const nameless = { ...found[0], name: '' };
  // Two entries are sent and one is imported: the nameless copy is left out without failing the
  // rest.
  expect(
    await bridge.invoke(RoomBoundaryEvents.RunTemplateImportFromFile, {
      templatesToImport: [...found, nameless],
    }),
  ).toEqual({ templatesToImport: found, multipleExistingTemplates: false });
  expect(await stored()).toMatchObject([boundary]);
});
