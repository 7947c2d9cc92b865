/*
 * Sends a user's softphone choices over the bridge and reads back what the simulated call programs
 * heard, before and after their helper crashes.
 */
import { SoftphoneEvents } from '@shared/events';
import { expect, test } from './support/program';

test('what a user chooses reaches the call programs, also after their helper has died', async ({
  program,
  bridge,
}) => {
  const choose = async (preference: string, presence: boolean) => {
    await bridge.send(SoftphoneEvents.SetPreference, {
      key: 'SoftphonePreferred',
      value: preference,
      locked: false,
    });
    await bridge.send(SoftphoneEvents.SetPresence, {
      key: 'SoftphoneSetPresence',
      value: presence,
      locked: false,
    });
  };
  // Only the last two Set messages count, each cut down to its id or, lacking one, its enabled
  // flag. The ?? keeps a flag of false.
  const heard = async () => {
    const messages = await program.simulate<Record<string, unknown>[]>('softphones', 'heard');
    return messages
      .filter(({ type }) => String(type).startsWith('Set'))
      .map(({ id, enabled }) => id ?? enabled)
      .slice(-2);
  };

  await expect.poll(() => bridge.invoke(SoftphoneEvents.GetServiceReady)).toEqual([true]);
  const { softphoneActiveList } = await bridge.invoke(SoftphoneEvents.GetData);
  expect(softphoneActiveList.map(({ name }) => name)).toEqual(['Parley', 'Deskcircle', 'Ringwell Phone']);
  await choose('deskcircle', false);
  await expect.poll(heard).toEqual(['deskcircle', false]);

  await program.simulate('softphones', 'crash');
  // The next choice waits until the loss has been noticed, so it can't go to the dying helper.
  await expect.poll(() => program.logs()).toContain('the softphone integrator app is gone');
  await choose('ringwell', true);
  await expect.poll(heard).toEqual([true, 'ringwell']);
  expect(await program.stop()).toBe(0);
});
