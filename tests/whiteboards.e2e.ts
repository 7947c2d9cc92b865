/*
 * Drives the whiteboard setup of a simulated camera through the windows that offer it, and
 * compares the camera's state before, during and after. The `room` fixture attaches the camera,
 * and its helpers share the device id that `enter` stores, so `enter` has to come first. The tests
 * follow one path: draw the corners, look at the preview, then save or leave. Saving changes the
 * board's position; leaving has to bring back position, stream, video mode and zoom as they were.
 */
import { type FrameLocator, type Locator } from '@playwright/test';
import { EventsDescriptor, EventsDescriptorDevice, VideoModeEvents, WhiteboardEvents } from '@shared/events';
import { deviceSettingGuids, enumVideoMode, type WhiteboardPosition, WindowType } from '@shared/models';
import { barriers } from './support/barriers';
import { Bridge } from './support/bridge';
import { expect, pageOf, type Program, test as base, windowOf } from './support/program';

const corner = (x: number, y: number) => ({ x, y });
const nowhere = corner(0, 0);
const notMarked = {
  upperLeftCorner: nowhere,
  upperRightCorner: nowhere,
  lowerRightCorner: nowhere,
  lowerLeftCorner: nowhere,
};
/**
 * Position expected for a camera entered without a whiteboard argument. It spans roughly 780 by
 * 490, a ratio near 1.6, which is why a picture cut to it passes the checks for less than 2.2.
 */
const stored: WhiteboardPosition = {
  topLeft: corner(1500, 260),
  topRight: corner(2280, 250),
  bottomRight: corner(2290, 740),
  bottomLeft: corner(1490, 750),
};

interface Room {
  program: Program;
  main: FrameLocator;
  controller: FrameLocator;
  setup: FrameLocator;
  /** Plugs in a camera that has been used, and opens its page. */
  enter(whiteboard?: object): Promise<void>;
  openSettings(): Promise<void>;
  setSetting(guid: string, value: number): Promise<void>;
  /** How the camera stands. */
  state(): Promise<unknown>;
  simulate(command: string, ...args: unknown[]): Promise<unknown>;
}

/**
 * Differs on purpose from what setup uses, full screen at zoom 1. A camera left in setup's state
 * therefore can't pass for one that was put back.
 */
const used = { zoom: 2, videoMode: enumVideoMode.FRAMORA };

/** A key that comes while pages change or a button isn't ready is lost: whoever sees nothing happen presses again. */
const pressUntil = (button: Locator, opened: Locator) =>
  expect(async () => {
    // The check for hidden keeps a retry from pressing again once the target is open. Both waits
    // are short, so that a lost key leads to another round instead of using up the test's time.
    if (await opened.isHidden()) await button.press('Enter', { timeout: 2000 });
    await expect(opened).toBeVisible({ timeout: 2000 });
  }).toPass();

const test = base.extend<{ room: Room }>({
  room: async ({ program, desktop, mainWindow: main }, use) => {
    const bridge = new Bridge(pageOf(desktop, WindowType.Tray));
    let deviceId = '';
    // Takes the first value whether the answer is a list or a single value: `[[a, b]].flat()[0]`
    // and `[a].flat()[0]` both give `a`. An empty list gives undefined.
    const first = async <Value>(answer: Promise<Value[] | Value>) => [await answer].flat()[0];
    const cameraPage = main.locator('app-device-details');
    const openPage = () => pressUntil(main.getByRole('button', { name: 'Open Morva Vidora 50' }), cameraPage);
    await use({
      program,
      main,
      controller: pageOf(desktop, WindowType.CameraController),
      setup: pageOf(desktop, WindowType.WhiteboardSetup),
      async enter(whiteboard = {}) {
        const changes = { parts: { camera: { ...used, whiteboard } } };
        deviceId = String(await program.simulate('devices', 'attach', 'vidora-50', changes));
        await openPage();
      },
      async openSettings() {
        const tab = main.getByRole('tab', { name: 'Whiteboard' });
        await pressUntil(cameraPage.getByRole('button', { name: 'Settings' }), tab);
        await tab.press('Enter');
      },
      // Reads the setting's whole row and writes it back with just the value changed. Where the
      // row says that the change restarts the device, the write counts as done when the device is
      // attached again; otherwise the next step could address a camera that is still away.
      async setSetting(guid, value) {
        const row = (await bridge.invoke(EventsDescriptorDevice.GetDeviceSettingDetails, {
          deviceId,
          settingId: guid,
        }))!;
        const write = () =>
          bridge.invoke(EventsDescriptorDevice.SetDeviceSettings, deviceId, [{ ...row, currValue: value }]);
        await (row.isDeviceRestart ? bridge.hears(EventsDescriptor.DeviceAttached, write) : write());
      },
      state: async () => ({
        board: await first(bridge.invoke(WhiteboardEvents.GetWhiteboardPosition, deviceId)),
        isOnMainStream: await first(bridge.invoke(WhiteboardEvents.GetWhiteboardStreaming, deviceId)),
        mode: await bridge.invoke(VideoModeEvents.GetVideoMode, deviceId),
        zoom: await first(bridge.invoke(VideoModeEvents.GetZoom, deviceId)),
      }),
      // It has another number after a restart.
      simulate: async (command, ...args) => {
        // Takes the first device in the list, which is the right one as long as the camera is the
        // sole device. That is why the simulation starts empty below. The number is looked up for
        // each call, unlike `deviceId`, which stays as `enter` set it.
        const [{ deviceID }] = await program.simulate<{ deviceID: number }[]>('devices', 'list');
        return program.simulate('devices', command, deviceID, ...args);
      },
    });
  },
});
test.use({ env: { SIMULATED_DEVICES: '' } });

/**
 * What `state` has to return once a setup was left without saving.
 */
const before = { board: stored, isOnMainStream: false, mode: used.videoMode, zoom: used.zoom };

/** The room is wide, a whiteboard isn't. */
const shape = (window: FrameLocator) =>
  window
    .locator('video')
    .evaluate(({ videoWidth, videoHeight }: HTMLVideoElement) => videoWidth / videoHeight);

test('a whiteboard is marked by keyboard, and takes the place of the main picture', async ({
  room,
  page,
}) => {
  const { main, controller, setup, state } = room;
  await room.enter(notMarked);
  await main.getByRole('button', { name: 'Camera controller' }).press('Enter');
  const view = controller.getByRole('switch', { name: 'Whiteboard view' });
  // Two quick clicks must still lead to a single offer of setup: the next press fails if its
  // locator matches two buttons.
  await view.dblclick();
  await controller.getByRole('button', { name: 'Setup now' }).press('Enter');

  const topLeft = setup.getByRole('slider', { name: 'Top left corner' });
  await topLeft.press('ArrowRight');
  await topLeft.press('ArrowDown');
  expect(await barriers(page, WindowType.WhiteboardSetup)).toEqual([]);
  // Corners are drawn on the full room picture, so setup takes the camera out of its mode and zoom
  // for the time being.
  expect(await state()).toMatchObject({ mode: enumVideoMode.FULL_SCREEN, zoom: 1 });
  await setup.getByRole('button', { name: 'Next' }).press('Enter');
  await expect.poll(() => shape(setup)).toBeLessThan(2.2);
  // Nothing turns the camera away from the marks meanwhile.
  await expect(controller.getByRole('button', { name: 'Zoom in', includeHidden: true })).toBeDisabled();
  await expect(view).toBeDisabled();
  await controller.getByRole('button', { name: 'Whiteboard view setup' }).press('Enter');
  await controller
    .getByRole('dialog', { name: 'Setup not possible right now' })
    .getByRole('button')
    .press('Enter');

  await setup.getByRole('button', { name: 'Save' }).press('Enter');
  await expect(controller.getByText('Whiteboard view saved')).toBeVisible();
  await expect(windowOf(page, WindowType.WhiteboardSetup)).toHaveCount(0);
  // One step right and one step down from where the dialog places an unmarked corner. With the
  // steps of ten seen in the next test, that start is (1400, 273). The other corners weren't
  // touched and aren't compared, but mode and zoom must be back.
  expect(await state()).toMatchObject({ ...before, board: { topLeft: corner(1410, 283) } });

  // Saving alone leaves the main picture wide. The ratio falls below 2.2 after the switch is
  // pressed, and as the video follows with a delay, both checks poll.
  await expect.poll(() => shape(controller)).toBeGreaterThan(3);
  await view.press('Space');
  await expect(view).toBeChecked();
  await expect.poll(() => shape(controller)).toBeLessThan(2.2);
  // `includeHidden` also finds switches outside the accessibility tree; without it, a hidden one
  // would match nothing and the check would fail.
  for (const name of ['Framora', 'Picture-in-Picture'])
    await expect(controller.getByRole('switch', { name, includeHidden: true })).toBeDisabled();
  expect(await barriers(page, WindowType.CameraController)).toEqual([]);
});

test('a whiteboard that is a camera of its own has a window and is marked again, and no refusal is hushed up', async ({
  room,
  page,
}) => {
  const { main, controller, setup, state } = room;
  await room.enter();
  await room.setSetting(deviceSettingGuids.WHITEBOARD_SHARING_MODE, 1);
  await main.getByRole('button', { name: 'Camera controller' }).click();
  await controller.getByText('More options').click();
  // A double click may open one window at most, since the click on Close below needs exactly one
  // match.
  await controller.getByRole('button', { name: 'Open whiteboard window' }).dblclick();
  await expect.poll(() => shape(pageOf(page, WindowType.WhiteboardView))).toBeLessThan(2.2);
  await page
    .getByRole('region', { name: 'Content camera - Morva Vidora 50' })
    .getByRole('button', { name: 'Close', exact: true })
    .click();

  await controller.getByRole('button', { name: 'Edit whiteboard position' }).click();
  await setup.getByRole('slider', { name: 'Top left corner' }).press('ArrowLeft');
  await setup.getByRole('button', { name: 'Next' }).click();
  await expect.poll(() => shape(setup)).toBeLessThan(2.2);
  // In this sharing mode the preview has a stream of its own, so the main stream stays without the
  // whiteboard.
  expect(await state()).toMatchObject({ isOnMainStream: false });
  await setup.getByRole('button', { name: 'Edit' }).click();
  await setup.getByRole('slider', { name: 'Top left corner' }).press('ArrowUp');
  await setup.getByRole('button', { name: 'Next' }).click();
  await setup.getByRole('button', { name: 'Save' }).click();
  await expect(controller.getByText('Whiteboard view saved')).toBeVisible();
  // Going back with Edit keeps the first move: left takes x from 1500 to 1490, up then takes y
  // from 260 to 250. `toEqual` also proves that the other three corners didn't shift.
  expect(await state()).toEqual({ ...before, board: { ...stored, topLeft: corner(1490, 250) } });

  await controller.getByRole('button', { name: 'Edit whiteboard position' }).click();
  // Opening sets the video mode too, so the stall has to wait until setup is ready. Set earlier,
  // it could hit the opening instead of the closing.
  await expect(setup.getByRole('button', { name: 'Next' })).toBeEnabled();
  const silence = () => room.simulate('stallNext', 'setVideoModeAsync');
  await silence();
  const again = setInterval(() => void silence(), 200); // each try to put the camera back takes longer
  await setup.getByRole('button', { name: 'Close' }).click();
  const complaint = controller.getByText('An error occured while canceling whiteboard setup');
  await expect(complaint).toBeVisible({ timeout: 15_000 });
  clearInterval(again);
});

test('whoever cannot set up a whiteboard now is told why', async ({ room, page }) => {
  const { main, controller, simulate } = room;
  await room.enter();
  await main.getByRole('button', { name: 'Camera controller' }).click();
  // Expects the dialog with the given reason and closes it, so that it can't cover the next
  // attempt.
  const refused = async (window: FrameLocator, button: string, text: string) => {
    // A click may hit the window that lies above.
    await window.getByRole('button', { name: button, exact: true }).press('Enter');
    await window.getByRole('dialog', { name: text }).getByRole('button', { name: 'OK' }).press('Enter');
  };
  const open = 'Whiteboard view setup';
  await expect(controller.locator('video')).toBeVisible();

  await room.setSetting(deviceSettingGuids.FOV, 1);
  await refused(controller, open, 'Field of view must be 180°');
  // Each obstacle is removed before the next one is set up, otherwise a refusal could come from
  // the earlier cause.
  await room.setSetting(deviceSettingGuids.FOV, 0);

  await simulate('setStreaming', true);
  await refused(controller, open, 'Setup not possible right now');
  await simulate('setStreaming', false);
  await expect(controller.locator('video')).toBeVisible();

  // This obstacle stays to the end, because the controller and the settings page must both refuse
  // for it, each in its own words.
  await pressUntil(
    controller.getByRole('button', { name: 'Open preview in new window' }),
    controller.getByText('Camera preview is open in new window'),
  );
  await refused(controller, open, 'Setup not possible right now');

  await room.openSettings();
  await refused(main, 'Set up', 'A whiteboard cannot be set up when the Morva Vidora 50 is in use.');
  await expect(windowOf(page, WindowType.WhiteboardSetup)).toHaveCount(0);
});

test('a camera that refuses or falls silent loses nothing, however its setup is left', async ({
  room,
  page,
}) => {
  const { main, program, simulate, state } = room;
  await room.enter();
  await room.openSettings();
  const dialog = main.getByRole('dialog', { name: 'Whiteboard', exact: true });
  const press = (name: string) => dialog.getByRole('button', { name }).click();
  const open = () => main.getByRole('button', { name: 'Set up' }).click();
  const move = () => dialog.getByRole('slider', { name: 'Top left corner' }).press('ArrowLeft');

  // Each of these calls fails once while setup opens. Trying again must give a working dialog, and
  // closing it after a move must leave the corner at x 1500, not 1490.
  for (const call of [
    'getWhiteboardPositionAsync',
    'getWhiteboardOnMainStreamAsync',
    'getVideoModeAsync',
    'getZoomAsync',
    'setVideoModeAsync',
    'setZoomAsync',
  ]) {
    await simulate('failNext', call);
    await open();
    await press('Try again');
    await move();
    await press('Close');
    await expect(dialog).toHaveCount(0);
    expect(await state()).toEqual(before);
  }

  // The button must be enabled again after the failure, so that the user can repeat the step.
  const refuse = async (call: string, button: string, text: string) => {
    await simulate('failNext', call);
    await press(button);
    await expect(main.getByText(text)).toBeVisible();
    await expect(dialog.getByRole('button', { name: button })).toBeEnabled();
  };
  const { drawing, preview } = {
    drawing: dialog.getByRole('heading', { name: 'Setup whiteboard' }),
    preview: dialog.getByRole('heading', { name: 'Whiteboard preview' }),
  };
  await open();
  await move();
  const noPreview = 'Error showing preview. Could not apply new position to device.';
  // Installed before the message appears, so that its timer runs on the controlled clock. Moving
  // on five seconds removes the message; the same text further down then proves a second failure.
  await page.clock.install();
  await refuse('setWhiteboardPositionAsync', 'Next', noPreview);
  await page.clock.fastForward(5_000);
  await expect(main.getByText(noPreview)).toHaveCount(0);
  await expect(drawing).toBeVisible();
  // `refuse` doesn't fit here: it expects the pressed button back, but Next gives way to the
  // preview.
  await simulate('failNext', 'setWhiteboardOnMainStreamAsync');
  await press('Next');
  await expect(main.getByText(noPreview)).toBeVisible();
  await expect(preview).toBeVisible(); // the camera has the area
  await refuse('setWhiteboardOnMainStreamAsync', 'Edit', 'An error accured white processing the operation.');
  await refuse('setWhiteboardPositionAsync', 'Save', 'Error saving whiteboard position');
  await expect(preview).toBeVisible();
  // Leaves while the camera still owes an answer. The moved corner has already reached the camera,
  // so closing has to write the old one back. That may outlast the dialog, hence the poll.
  await simulate('stallNext', 'setWhiteboardOnMainStreamAsync');
  await press('Edit');
  await page.keyboard.press('Escape');
  await expect(dialog).toHaveCount(0);
  await expect.poll(state).toEqual(before);

  // Failing to read the sensor regions must not keep the user from the preview.
  await simulate('failNext', 'getSensorRegionsAsync');
  await open();
  await move();
  await press('Next');
  await expect(preview).toBeVisible();
  const windows = await program.simulate<{ id: number; name: string }[]>('desktop', 'windows');
  // Closes the window from the desktop, not from within the page. Unsaved marks bring up a
  // question first, and confirming it restores the camera like any other way out.
  await program.simulate('desktop', 'closeWindow', windows.find(({ name }) => name === WindowType.Main)!.id);
  await main.getByRole('dialog', { name: 'Your changes will not be saved' }).getByText('OK').click();
  await expect.poll(state).toEqual(before);
});
