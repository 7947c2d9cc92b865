/*
 * Drives the equalizer window and reads the gains back over the bridge, so that the sliders and
 * the device are compared by separate routes. The steps build on each other: two key presses raise
 * the first band from 2 to 4, a refused restore must leave that 4 standing, and the next restore
 * brings zeros. Detaching the headset must then close the window.
 */
import { EventsDescriptor, EventsDescriptorDevice } from '@shared/events';
import { WindowType } from '@shared/models';
import { barriers } from './support/barriers';
import { expect, pageOf, test, windowOf } from './support/program';

test.use({ env: { SIMULATED_DEVICES: '' } });

test('a headset sounds as its equalizer shows, and takes the window along when it goes', async ({
  openDevice,
  program,
  desktop,
  mainWindow,
  bridge,
}) => {
  await openDevice('altus-75');
  await mainWindow.getByRole('button', { name: 'Audio' }).click();
  const [{ deviceId }] = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
  const gains = async () => {
    const bands = await bridge.invoke(EventsDescriptorDevice.GetMusicEqualizer, deviceId);
    return bands.map(({ currentGain }) => currentGain);
  };
  const equalizer = pageOf(desktop, WindowType.MusicEqualizer);
  const bass = equalizer.getByRole('slider', { name: '60Hz' });
  await expect(bass).toHaveValue('2');
  expect(await barriers(desktop, WindowType.MusicEqualizer)).toEqual([]);
  await bass.press('ArrowUp');
  await bass.press('ArrowUp');
  await expect.poll(gains).toEqual([4, 1, 0, 0, 1]);

  // The failure has to be armed before the click. The first Restore uses it up, so the same click
  // goes through the second time.
  await program.simulate('devices', 'failNext', Number(deviceId), 'setEqualizerParametersAsync');
  await equalizer.getByRole('button', { name: 'Restore' }).click();
  await expect(equalizer.getByRole('alert')).toContainText('did not take the change');
  await expect(bass).toHaveValue('4');
  await equalizer.getByRole('button', { name: 'Restore' }).click();
  await expect.poll(gains).toEqual([0, 0, 0, 0, 0]);

  await program.simulate('devices', 'detach', Number(deviceId));
  await expect(windowOf(desktop, WindowType.MusicEqualizer)).toHaveCount(0);
});
