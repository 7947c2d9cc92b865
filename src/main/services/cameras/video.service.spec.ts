/*
 * Tests the pages' way to the cameras in two parts. The first writes and reads pan, tilt, zoom and
 * picture levels on simulated devices, and makes single device calls fail to see how far a setting
 * got. The second lets previews queue for a camera's stream and checks what they are told, in
 * which order. Both work on a desk of device services that is started anew for a test, so lines,
 * pushes and levels don't carry over.
 */
import {
  CameraControl,
  type ColorControlData,
  enumStreamRequest,
  enumStreamType,
  type VideoSliderData,
} from '@shared/models';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';

const { READY, OCCUPIED } = enumStreamRequest;
const { Main, Content } = enumStreamType;

let desk: DeviceServices;
beforeEach(async () => (desk = await startDeviceServices()));
afterEach(() => desk.end());

describe('settings of several steps', () => {
  let camera: string;
  beforeEach(async () => (camera = await desk.attach('vidora-50')));
  // Devices are known to the program by a text id, while the simulation takes the same id as a
  // number.
  const failNext = (call: string) => desk.commands.failNext(Number(camera), call);

  const slider = (control: CameraControl, currentValue: number) =>
    ({ control, currentValue }) as VideoSliderData;
  const pan = slider(CameraControl.PAN, 20);
  const tilt = slider(CameraControl.TILT, -5);
  const zoom = slider(CameraControl.ZOOM, 2);

  // Pan and tilt are set together in one call, so the second case, which has pan without tilt,
  // moves the zoom alone. The third shows that the order of the sliders doesn't matter: the result
  // is read as pan, tilt, zoom.
  it.each([
    [[zoom], [0, 0, 2]],
    [
      [pan, zoom],
      [0, 0, 2],
    ],
    [
      [zoom, tilt, pan],
      [20, -5, 2],
    ],
  ])('moves the camera by %j', async (sliders, expected) => {
    await desk.video.settings.setPtzDataAsync(camera, sliders);
    const read = await desk.video.settings.getPtzDataAsync(camera);
    expect(read?.map(({ currentValue }) => currentValue)).toEqual(expected);
    expect(read?.at(-1)).toEqual({
      control: CameraControl.ZOOM,
      currentValue: 2,
      name: 'ZOOM',
      range: { min: 1, max: 4, stepSize: 0.05 },
      tooltip: 'Adjusts the camera view in or out.',
    });
  });

  it('stops at the first step that fails, and fails itself', async () => {
    failNext('setPanTiltAsync');
    await expect(desk.video.settings.setPtzDataAsync(camera, [pan, tilt, zoom])).rejects.toMatchObject({
      code: 11,
    });
    // Pan and tilt come before zoom. The zoom was to become 2 and is still 1, so nothing ran after
    // the failed step.
    expect(await desk.devices.getZoomAsync(camera)).toBe(1);

    failNext('setBrightnessLevelAsync');
    const levels = { brightness: 1, contrast: 2 };
    await expect(desk.video.settings.setImageSettingsDataAsync(camera, levels)).rejects.toMatchObject({
      code: 11,
    });
    // Brightness is set before contrast, so the contrast keeps its 150 and doesn't become 2.
    expect(await desk.devices.getContrastLevelAsync(camera)).toBe(150);

    // Both calls are made to fail in advance, since the two reads below ask for different limits.
    for (const call of ['getZoomLimitsAsync', 'getWhiteBalanceLimitsAsync']) failNext(call);
    await expect(desk.video.settings.getPtzDataAsync(camera)).rejects.toMatchObject({ code: 11 });
    await expect(desk.video.settings.getImageSettingsDataAsync(camera)).rejects.toMatchObject({ code: 11 });
  });

  it('reads the picture as it was set', async () => {
    // The 0 for brightness and for autoWB must arrive as values. Code that took 0 for "not given"
    // would fail here.
    const whiteBalance = { value: 4000, autoWB: 0 };
    const levels = { brightness: 0, contrast: 10, saturation: 20, sharpness: 30 };
    await desk.video.settings.setImageSettingsDataAsync(camera, { ...levels, whiteBalance });
    const sliders = await desk.video.settings.getImageSettingsDataAsync(camera);
    expect(sliders?.map(({ name, currentValue }) => [name, currentValue])).toEqual([
      ['BRIGHTNESS', 0],
      ['CONTRAST', 10],
      ['SATURATION', 20],
      ['SHARPNESS', 30],
      ['White balance', 4000],
    ]);
    expect(sliders?.at(-1)).toMatchObject({ hasAutoControl: true, autoEnabled: 0 });
    expect(sliders?.filter((one) => one.hasLumaraHdrAttached).map(({ name }) => name)).toEqual(['CONTRAST']);
  });

  // A level that a device doesn't take is skipped without an error, and the others are still set.
  // The vidora-50 keeps its brightness of 127 when given -5, while the vidora-bar takes -5, which
  // lies within the limits from -12 to 255 below. Its contrast of -1 is skipped and stays 4. A
  // saturation of 0 is a level for both.
  it.each<[string, ColorControlData, Partial<ColorControlData>]>([
    [
      'vidora-50',
      { saturation: 0, brightness: -5, contrast: 0 },
      { saturation: 0, brightness: 127, contrast: 0 },
    ],
    [
      'vidora-bar',
      { saturation: 0, brightness: -5, contrast: -1 },
      { saturation: 0, brightness: -5, contrast: 4 },
    ],
  ])('leaves alone what is no level of a %s', async (name, data, expected) => {
    const limits = { min: -12, max: 255, stepSize: 1 };
    const parts = { camera: { imageLimits: { brightness: limits } } };
    const id = await desk.attach(name, { ESN: 'another', parts });
    await desk.video.settings.setImageSettingsDataAsync(id, data);
    expect({
      saturation: await desk.devices.getSaturationLevelAsync(id),
      brightness: await desk.devices.getBrightnessLevelAsync(id),
      contrast: await desk.devices.getContrastLevelAsync(id),
    }).toEqual(expected);
  });

  it('has nothing to do for a camera of the camera API, and fails for one that is gone', async () => {
    const other = await desk.attachCamera('vidora-20');
    // Resolves without doing anything: such a camera offers no pan, tilt or zoom, as the two reads
    // below show.
    await desk.video.settings.setPtzDataAsync(other, [zoom]);
    expect(await desk.video.settings.getPtzDataAsync(other)).toBeUndefined();
    expect(await desk.devices.getPanTiltAsync(other)).toBeNull();
    // An unknown id is a failure, unlike a known camera that lacks the settings.
    await expect(desk.video.settings.getImageSettingsDataAsync('gone')).rejects.toThrow('gone');
  });
});

describe('preview streams', () => {
  const told = () => desk.pushes.filter(([channel]) => /preview-stream/.test(String(channel)));
  // The default id belongs to no attached device, so nothing but the line decides between READY
  // and OCCUPIED.
  const request = (preview: string, window = 1, type = Main, camera = 'camera') =>
    desk.video.requestStream(camera, type, preview, window);

  it('shows one preview at a time, and calls the next when it ends', () => {
    // The second request of a finds it at the head already and keeps its place. It is neither
    // queued again nor put behind b.
    expect([request('a'), request('b'), request('a')]).toEqual([READY, OCCUPIED, READY]);
    // Main and Content of the same camera have lines of their own.
    expect(request('c', 1, Content)).toBe(READY);
    desk.video.endStream('camera', Main, 'a');
    // Ending a preview that is not in the line must not call b a second time.
    desk.video.endStream('camera', Main, 'nobody');
    expect(told()).toEqual([['preview-stream-ready', 'b']]);
    desk.video.endStream('camera', Main, 'b');
    expect(desk.video.getActivePreview('camera', Main)).toBeUndefined();
    expect(told()).toHaveLength(1);
  });

  it('lets a preview take over, and come back once only', () => {
    request('a');
    desk.video.addStream('camera', Main, 'b', true, 2);
    // Taking over again from the head changes nothing, so a is paused once and b doesn't pause
    // itself.
    desk.video.addStream('camera', Main, 'b', true, 2);
    expect(told()).toEqual([['pause-preview-stream', 'a', true]]);
    // a returns to the head and pauses b; the flag in the push is the isNewWindow given here. When
    // a ends, b is called. When b ends the line is empty, which shows that a was moved and not
    // entered twice.
    desk.video.addStream('camera', Main, 'a', false, 1);
    desk.video.endStream('camera', Main, 'a');
    desk.video.endStream('camera', Main, 'b');
    expect(told().slice(1)).toEqual([
      ['pause-preview-stream', 'b', false],
      ['preview-stream-ready', 'b'],
    ]);
    expect(desk.video.getActivePreview('camera', Main)).toBeUndefined();
  });

  it('passes on what a window held that is gone', () => {
    request('a', 1);
    request('waits in the same window', 1);
    request('b', 2);
    request('a too', 1, Content);
    // Window 1 held the head of the Main line and the place after it. Both go before the next is
    // called, so the one message is for b and not for a preview of the lost window.
    desk.pageLost$.next({ id: 1 });
    expect(told()).toEqual([['preview-stream-ready', 'b']]);
    expect(desk.video.getActivePreview('camera', Content)).toBeUndefined();
  });

  it('tells the previews in front, and all camera windows, when the camera is used', async () => {
    const camera = await desk.attach('vidora-50');
    for (const preview of ['a', 'b']) request(preview, 1, Main, camera);
    request('c', 1, Content, camera);
    // An id that begins with the camera's id, to show that ids are compared whole.
    request('other', 1, Main, `${camera}0`);
    // Attaching the camera may have pushed messages too; the comparison below is about those that
    // follow the streaming change.
    desk.pushes.length = 0;
    desk.commands.setStreaming(Number(camera), true);
    await until(() => desk.pushed('DeviceStreamingStatusUpdated').length);
    // b is missing because it waits behind a; a and c are at the head of their lines.
    expect(desk.pushes).toEqual([
      ['preview-stream-updated', '{"isStreaming":true}', 'a'],
      ['preview-stream-updated', '{"isStreaming":true}', 'c'],
      ['DeviceStreamingStatusUpdated', camera, { isStreaming: true }],
    ]);
    // A room camera films for several programs at a time; windows that open now still see that it does.
    expect(desk.devices.getDevice(camera)?.toJSON().streamingStatus).toEqual({ isStreaming: true });
    expect(request('a', 1, Main, camera)).toBe(READY);
  });

  it('is occupied while another program uses a camera of the camera API', async () => {
    const camera = await desk.attachCamera('vidora-20');
    desk.cameraCommands.setStreaming(camera, true);
    await until(() => desk.devices.getDevice(camera)?.streamingStatus?.isStreaming);
    // a is first in its line and is still refused, because the camera films for somebody else. It
    // keeps its place, so the same request succeeds once the camera is idle.
    expect(request('a', 1, Main, camera)).toBe(OCCUPIED);
    desk.cameraCommands.setStreaming(camera, false);
    await until(() => !desk.devices.getDevice(camera)?.streamingStatus?.isStreaming);
    expect(request('a', 1, Main, camera)).toBe(READY);
  });

  it('forgets the line of a camera that is unplugged', async () => {
    const camera = await desk.attach('vidora-50');
    request('a', 1, Main, camera);
    request('b', 1, Main, `${camera}0`);
    desk.commands.detach(Number(camera));
    await until(() => !desk.devices.getDevice(camera));
    expect(desk.video.getActivePreview(camera, Main)).toBeUndefined();
    // The neighbour whose id merely begins alike keeps its line.
    expect(desk.video.getActivePreview(`${camera}0`, Main)).toBe('b');
  });
});
