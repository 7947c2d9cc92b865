/*
 * Drives the simulated desktop to check the windows that show or steer a camera: preview popouts,
 * the camera controller and the editors in the main window. The tests work the pages as a user
 * would and, where the position or the picture settings matter, ask the device itself through the
 * bridge, so a page that merely looks right still fails. Refusals, delays and silence are arranged
 * through `program.simulate` before the action that is to meet them, so the order of those lines
 * matters.
 */
import { EventsDescriptor, settings, VideoModeEvents, videoSettingsMethod as method } from '@shared/events';
import { enumVideoMode, type PanTilt, WindowType } from '@shared/models';
import { barriers } from './support/barriers';
import { Bridge } from './support/bridge';
import { expect, pageOf, test, windowOf } from './support/program';

test.use({ env: { SIMULATED_DEVICES: '' } });

test('one window at a time shows what a camera sees, and each tells why it has no picture', async ({
  program,
  bridge,
  desktop: page,
}) => {
  const deviceId = await program.simulate<string>('cameras', 'attach', 'vidora-20');
  const deviceName = 'Morva Vidora 20';
  const devices = () => bridge.invoke(EventsDescriptor.RequestConnectedDevices);
  await expect.poll(devices).toHaveLength(1);

  const previews = windowOf(page, WindowType.PreviewPopout);
  const open = async () => {
    const payload = { deviceId, deviceName };
    const { PreviewPopout } = WindowType;
    // The count of open previews is the index of the next one, as `nth` starts at 0: with one
    // open, the new one is nth(1). This needs new frames to come last in the page.
    const place = await previews.count();
    await bridge.invoke(EventsDescriptor.OpenWindow, PreviewPopout, false, false, undefined, payload);
    const window = previews.nth(place).contentFrame();
    return { window, picture: window.locator('video'), note: window.getByRole('status') };
  };

  const first = await open();
  await expect(first.picture).toBeVisible();
  expect(await barriers(page, WindowType.PreviewPopout)).toEqual([]);
  const second = await open();
  await expect(second.picture).toBeVisible();
  await expect(first.note).toHaveText('Camera preview is open in new window');
  // Closing the newer window must hand the picture back to the older one, with nobody touching
  // that one.
  await second.window.getByRole('button', { name: 'Close window' }).click();
  await expect(previews).toHaveCount(1);
  await expect(first.picture).toBeVisible();

  // The camera is busy before the third preview opens, so the note has to come from the start;
  // once it is free, the picture must follow without reopening the window.
  await program.simulate('cameras', 'setStreaming', deviceId, true);
  const third = await open();
  await expect(third.note).toHaveText('Preview unavailable. Camera occupied');
  await program.simulate('cameras', 'setStreaming', deviceId, false);
  await expect(third.picture).toBeVisible();

  await program.simulate('cameras', 'detach', deviceId);
  await expect(previews).toHaveCount(0);
});

test('a camera goes where its controller sends it, and its editors leave it as they found it', async ({
  program,
  desktop: page,
  mainWindow: main,
  bridge,
  openDevice,
}) => {
  const { id, openSettings } = await openDevice('vidora-50');
  const deviceId = String(id);
  // The answer is an array whose second item is the value asked for.
  const ask = async (what: method) => {
    const [, answer] = await bridge.invoke(settings.VideoSettings, deviceId, what);
    return answer;
  };
  // Makes a device call fail by its name. Arm it before the action that leads to the call.
  const refuse = (call: string) => program.simulate('devices', 'failNext', id, call);

  // Refused limits must not hide the state of the camera: the switch still shows it, and "Try
  // again" brings the picture.
  await refuse('getPanTiltLimitsAsync');
  await main.getByRole('button', { name: 'Camera controller' }).click();
  const controller = pageOf(page, WindowType.CameraController);
  const automatic = controller.getByRole('switch', { name: 'Framora' });
  await expect(automatic).toBeChecked();
  await controller.getByRole('button', { name: 'Try again' }).click();
  await expect(controller.locator('video')).toBeVisible();
  expect(await barriers(page, WindowType.CameraController)).toEqual([]);
  await refuse('setVideoModeAsync');
  await automatic.click();
  await expect(controller.getByText('An error occured')).toBeVisible();
  // The camera refused the change, so the switch has to show what the camera still does, not what
  // was clicked.
  await expect(automatic).toBeChecked();
  await refuse('setVideoModeAsync');
  await controller.getByRole('button', { name: 'Options for automatic zoom' }).click();
  await controller.getByRole('radio', { name: 'Cueline' }).click();
  await expect(controller.getByRole('radio', { name: 'Framora' })).toBeChecked();
  await page.keyboard.press('Escape');

  await controller.getByRole('button', { name: 'Right', exact: true }).hover();
  await page.mouse.down();
  await expect.poll(() => ask(method.getPanTiltAsync)).not.toEqual({ pan: 0, tilt: 0 });
  // The pointer leaves the button before it is released, so the turning has to end without a
  // release on the button itself. Otherwise `saved` could be read from a moving camera.
  await page.mouse.move(5, 5);
  await page.mouse.up();
  await expect(automatic).not.toBeChecked();
  await controller.getByRole('button', { name: 'Save to preset' }).click();
  await controller.getByRole('button', { name: 'Save to preset 2' }).click();
  await expect(controller.getByText('Saved to Preset 2')).toBeVisible();
  // Known to differ from 0, 0 by the poll above. Reset then goes to 0, 0, so reaching this
  // position again can only be the work of the preset.
  const saved = await ask(method.getPanTiltAsync);
  await controller.getByRole('button', { name: 'Reset', exact: true }).click();
  await expect.poll(() => ask(method.getPanTiltAsync)).toEqual({ pan: 0, tilt: 0 });
  await controller.getByRole('button', { name: 'Preset 2', exact: true }).click();
  await expect.poll(() => ask(method.getPanTiltAsync)).toEqual(saved);

  const popouts = page.locator(`iframe[name="${WindowType.PreviewPopout}"]`);
  const popOut = { name: 'Open preview in new window' };
  // A double click asks twice in quick succession, yet only one popout may come of it.
  await controller.getByRole('button', popOut).dblclick();
  await expect(controller.getByText('Camera preview is open in new window')).toBeVisible();
  await expect(popouts).toHaveCount(1);
  const frame = page.getByRole('region', { name: /^Video Settings/ });
  await frame.getByRole('button', { name: 'Close', exact: true }).click();
  await openSettings('Camera');
  const editor = main.getByRole('dialog', { name: 'Image Quality Settings' });
  const brightness = editor.getByRole('slider', { name: 'Brightness' });
  await program.simulate('devices', 'delayNext', id, 'applyColorControlPresetAsync', 2000);
  await main.getByRole('button', { name: 'Edit' }).nth(2).click();
  // This waits for the button, but `isVisible` below answers at once without retrying, so the
  // slider must already be there by then.
  await expect(editor.getByRole('button', { name: 'Reset' })).toBeEnabled();
  expect(await brightness.isVisible()).toBe(true); // the camera is waited for no longer
  await expect(editor.locator('video')).toBeVisible();
  await brightness.press('End');
  await expect.poll(() => ask(method.getBrightnessLevelAsync)).toBe(255);
  expect(await barriers(page)).toEqual([]);
  await refuse('setBrightnessLevelAsync');
  await editor.getByRole('button', popOut).press('Enter');
  await editor.getByRole('button', { name: 'Cancel' }).press('Enter');
  await expect(editor).toHaveCount(0);
  await expect(popouts).toHaveCount(0);
  // The first write after the refusal was armed has failed, so 127 instead of 255 shows that the
  // editor tried again. It is read only once: the value must be back when the editor has gone.
  expect(await ask(method.getBrightnessLevelAsync)).toBe(127);

  await main.getByRole('button', { name: 'Edit' }).nth(2).click();
  await brightness.press('End');
  await expect.poll(() => ask(method.getBrightnessLevelAsync)).toBe(255);
  const silence = () => program.simulate('devices', 'stallNext', id, 'setBrightnessLevelAsync');
  await silence();
  await editor.getByRole('button', { name: 'Cancel' }).press('Enter');
  // Each retry of the editor needs a stall of its own, so every pass arms one more. The short
  // timeout and the interval of 0 keep the passes close enough together to be ahead of the next
  // retry.
  await expect(async () => {
    await silence(); // the camera is asked again and again to go back
    await expect(main.getByText('An error occured')).toBeVisible({ timeout: 200 });
  }).toPass({ intervals: [0] });
});

test('a camera turns for as long as a finger holds the button, wherever it slips, but not without the window', async ({
  program,
  desktop: page,
  mainWindow: main,
  bridge,
  openDevice,
}) => {
  const { id } = await openDevice('vidora-50');
  const pan = async () => {
    const [, answer] = await bridge.invoke(settings.VideoSettings, String(id), method.getPanTiltAsync);
    return (answer as PanTilt).pan;
  };
  await main.getByRole('button', { name: 'Camera controller' }).click();
  const controller = pageOf(page, WindowType.CameraController);
  // Playwright's own touchscreen only taps; holding and slipping need raw touch events from the
  // DevTools protocol.
  const finger = await page.context().newCDPSession(page);
  const hold = async (direction: string) => {
    const button = controller.getByRole('button', { name: direction, exact: true });
    await button.hover();
    const { x, y, width, height } = (await button.boundingBox())!;
    // Touches start at the middle of the button and slip downwards. For a button at y 100 that is
    // 40 high, they lie at 120, then 130, 150 and 180.
    const touch = (type: 'touchStart' | 'touchMove', slip: number) =>
      finger.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: [{ x: x + width / 2, y: y + height / 2 + slip }],
      });
    await touch('touchStart', 0);
    for (const slip of [10, 30, 60]) await touch('touchMove', slip);
  };
  await hold('Right');
  // The same end that the Pan slider reaches, so the turning went on after the finger had slipped.
  await expect.poll(pan).toBe(60);
  // An empty list of points lifts the finger; the next steps need the camera at rest.
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });

  const left = controller.getByRole('button', { name: 'Left', exact: true });
  await left.evaluate((button: HTMLElement) => button.click()); // by voice
  await expect.poll(pan).toBeLessThan(60);
  const afterTap = await pan();
  // A click without a press has no release to end it, so it must be a short step: less than 10
  // away from 60.
  expect(afterTap).toBeGreaterThan(50);

  await hold('Left');
  // Makes sure that the camera is under way before the window closes: from 55 it must get below
  // 45.
  await expect.poll(pan).toBeLessThan(afterTap - 10);
  const windows = await program.simulate<{ id: number; name: string }[]>('desktop', 'windows');
  const { id: window } = windows.find(({ name }) => name === WindowType.CameraController)!;
  // The finger is still down and no touchEnd follows, so closing the window has to stop the camera
  // by itself.
  await program.simulate('desktop', 'closeWindow', window);
  await expect(windowOf(page, WindowType.CameraController)).toHaveCount(0);
  const stopped = await pan();
  await page.waitForTimeout(300);
  expect(await pan()).toBe(stopped);
});

test('an editor asks before its window closes or shows another page, and gives the camera back', async ({
  program,
  desktop,
  mainWindow: main,
  openDevice,
}) => {
  const { id, open, openSettings } = await openDevice('vidora-50');
  const deviceId = String(id);
  // The tray page carries the calls because the main window closes in the course of the test.
  const bridge = new Bridge(pageOf(desktop, WindowType.Tray));
  const openMain = (context?: EventsDescriptor) =>
    bridge.invoke(EventsDescriptor.OpenWindow, WindowType.Main, true, false, context);
  const position = async () => {
    const [, answer] = await bridge.invoke(settings.VideoSettings, deviceId, method.getPanTiltAsync);
    // The mode belongs to what must be given back, as the editor works in full-screen mode; equal
    // angles alone would not do.
    return { ...(answer as PanTilt), mode: await bridge.invoke(VideoModeEvents.GetVideoMode, deviceId) };
  };
  const before = await position();

  // The user goes on from where the camera looks.
  await program.simulate('devices', 'failNext', Number(deviceId), 'applyPTZPresetAsync');
  const edit = async () => {
    await openSettings('Camera');
    await main.getByRole('button', { name: 'Edit' }).first().press('Enter');
    await main.getByRole('slider', { name: 'Pan' }).press('End');
    // Waits until the edit has reached the camera, so that a later match with `before` proves a
    // real way back.
    await expect.poll(position).toEqual({ pan: 60, tilt: 0, mode: enumVideoMode.FULL_SCREEN });
  };
  const { Main, PreviewPopout } = WindowType;
  const payload = { deviceId, deviceName: 'Morva Vidora 50' };
  await bridge.invoke(EventsDescriptor.OpenWindow, PreviewPopout, false, false, undefined, payload);
  const find = async (type: WindowType) => {
    const windows = await program.simulate<{ id: number; name: string; visible: boolean }[]>(
      'desktop',
      'windows',
    );
    return windows.find(({ name }) => name === type)!;
  };
  const isWatched = async () => (await find(PreviewPopout)).visible;
  const close = async (type: WindowType) => program.simulate('desktop', 'closeWindow', (await find(type)).id);
  const question = main.getByRole('dialog', { name: 'Your changes will not be saved' });
  await edit();
  await expect.poll(isWatched).toBe(false); // it would lie over the sliders
  await close(Main);
  await question.getByRole('button', { name: 'OK' }).click();
  await expect.poll(position).toEqual(before);
  // The popout was only hidden, not closed, and must return once the editor is gone.
  await expect.poll(isWatched).toBe(true);
  await close(PreviewPopout);

  await openMain();
  await open('Morva Vidora 50');
  await edit();
  // "Cancel" comes first because it keeps the editor and its change, so the question can be asked
  // again; after "OK" no editor is left to ask.
  for (const answer of ['Cancel', 'OK']) {
    await openMain(EventsDescriptor.ShowUpdatesPage);
    await question.getByRole('button', { name: answer }).click();
    await expect(question).toHaveCount(0);
    await expect(main.getByRole('slider', { name: 'Pan' })).toHaveCount(answer === 'OK' ? 0 : 1);
  }
  await expect.poll(position).toEqual(before);

  await main.getByRole('navigation').getByRole('button', { name: 'Device' }).click();
  await open('Morva Vidora 50');
  await edit();
  await openMain(EventsDescriptor.ShowUpdatesPage);
  await expect(question).toBeVisible();
  // Without the camera nothing is left to save or give back, so the question must vanish
  // unanswered and the page asked for must appear.
  await program.simulate('devices', 'detach', id);
  await expect(main.getByRole('dialog')).toHaveCount(0);
  await expect(main.getByRole('heading', { name: 'Updates' })).toBeVisible();
});
