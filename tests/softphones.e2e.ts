import { type SoftphoneData } from '../src/shared/models';
import { Bridge } from './support/bridge';
import { expect, test } from './support/program';

test('what a user chooses reaches the call programs, also after their helper has died', async ({
  program,
  mainWindow,
}) => {
  const bridge = new Bridge(mainWindow);
  const choose = async (preference: string, presence: boolean) => {
    await bridge.send('set-softphone-preference', { key: 'SoftphonePreferred', value: preference });
    await bridge.send('set-softphone-presence', { key: 'SoftphoneSetPresence', value: presence });
  };
  const heard = async () => {
    const messages = await program.simulate<Record<string, unknown>[]>('softphones', 'heard');
    return messages
      .filter(({ type }) => String(type).startsWith('Set'))
      .map(({ id, enabled }) => id ?? enabled)
      .slice(-2);
  };

  expect(await bridge.hears('get-softphone-service-ready-complete', () => Promise.resolve())).toEqual([true]);
  const { softphoneActiveList } = await bridge.invoke<SoftphoneData>('get-softphone-data');
  expect(softphoneActiveList.map(({ name }) => name)).toEqual(['Parley', 'Deskcircle', 'Ringwell Phone']);
  await choose('deskcircle', false);
  await expect.poll(heard).toEqual(['deskcircle', false]);

  await program.simulate('softphones', 'crash');
  await expect.poll(() => program.simulate('softphones', 'isHelperRunning')).toBe(false);
  await choose('ringwell', true);
  await expect.poll(heard).toEqual([true, 'ringwell']);
  expect(await program.stop()).toBe(0);
});
