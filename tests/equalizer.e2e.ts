import { EventsDescriptor, EventsDescriptorDevice } from '@shared/events';
import { type DeviceAdapter, type MusicEqualizerParam, WindowType } from '@shared/models';
import { barriers } from './support/barriers';
import { Bridge } from './support/bridge';
import { expect, test } from './support/program';

test('a headset sounds as its equalizer shows, and takes the window along when it goes', async ({
  startProgram,
  page,
}) => {
  const program = await startProgram({
    env: { SIMULATED_DEVICES: 'altus-75', SIMULATED_DEVICES_PACE: '0.01' },
  });
  await page.goto(program.address);
  const main = page.frameLocator(`iframe[name="${WindowType.Main}"]`);
  await main.getByRole('button', { name: 'Open Morva Altus 75' }).click();
  await main.getByRole('button', { name: 'Audio' }).click();

  const bridge = new Bridge(main);
  const [{ deviceId }] = await bridge.invoke<DeviceAdapter[]>(EventsDescriptor.RequestConnectedDevices);
  const gains = async () => {
    const bands = await bridge.invoke<MusicEqualizerParam[]>(
      EventsDescriptorDevice.GetMusicEqualizer,
      deviceId,
    );
    return bands.map(({ currentGain }) => currentGain);
  };
  const equalizer = page.frameLocator(`iframe[name="${WindowType.MusicEqualizer}"]`);
  const bass = equalizer.getByRole('slider', { name: '60Hz' });
  await expect(bass).toHaveValue('2');
  expect(await barriers(page, WindowType.MusicEqualizer)).toEqual([]);
  await bass.press('ArrowUp');
  await bass.press('ArrowUp');
  await expect.poll(gains).toEqual([4, 1, 0, 0, 1]);

  await program.simulate('devices', 'failNext', Number(deviceId), 'setEqualizerParametersAsync');
  await equalizer.getByRole('button', { name: 'Restore' }).click();
  await expect(equalizer.getByRole('alert')).toContainText('did not take the change');
  await expect(bass).toHaveValue('4');
  await equalizer.getByRole('button', { name: 'Restore' }).click();
  await expect.poll(gains).toEqual([0, 0, 0, 0, 0]);

  await program.simulate('devices', 'detach', Number(deviceId));
  await expect(page.locator(`iframe[name="${WindowType.MusicEqualizer}"]`)).toHaveCount(0);
});
