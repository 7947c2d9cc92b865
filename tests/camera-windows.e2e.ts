import { EventsDescriptor } from '@shared/events';
import { type DeviceAdapter, WindowType } from '@shared/models';
import { barriers } from './support/barriers';
import { Bridge } from './support/bridge';
import { expect, test } from './support/program';

test('one window at a time shows what a camera sees, and each tells why it has no picture', async ({
  startProgram,
  page,
}) => {
  const program = await startProgram({
    env: { SIMULATED_DEVICES: '', SIMULATED_CAMERAS: 'vidora-20', SIMULATED_DEVICES_PACE: '0.01' },
  });
  await page.goto(program.address);
  const bridge = new Bridge(page.frameLocator(`iframe[name="${WindowType.Main}"]`));
  const devices = () => bridge.invoke<DeviceAdapter[]>(EventsDescriptor.RequestConnectedDevices);
  await expect.poll(devices).toHaveLength(1);
  const [{ deviceId, deviceName }] = await devices();

  const previews = page.locator(`iframe[name="${WindowType.PreviewPopout}"]`);
  const open = async () => {
    const payload = { deviceId, deviceName };
    const { PreviewPopout } = WindowType;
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
  await second.window.getByRole('button', { name: 'Close window' }).click();
  await expect(previews).toHaveCount(1);
  await expect(first.picture).toBeVisible();

  await program.simulate('cameras', 'setStreaming', deviceId, true);
  const third = await open();
  await expect(third.note).toHaveText('Preview unavailable. Camera occupied');
  await program.simulate('cameras', 'setStreaming', deviceId, false);
  await expect(third.picture).toBeVisible();

  await program.simulate('cameras', 'detach', deviceId);
  await expect(previews).toHaveCount(0);
});
