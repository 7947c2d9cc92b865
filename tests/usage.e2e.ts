/*
 * Checks through the running program what it reports, counts and announces for two simulated
 * devices. Requests go in through `bridge`, while `program.simulate` reads what reached the
 * simulated outside world or changes a device. Results that arrive late are polled.
 */
import { EventsDescriptor, NpsFeedbackEvents, RendererEvents } from '@shared/events';
import { expect, test } from './support/program';

test.use({ env: { SIMULATED_DEVICES: 'altus-65,vidora-50' } });

test('the maker hears of a start without names, and users rate what they have', async ({
  program,
  bridge,
}) => {
  await expect
    .poll(() => program.simulate('cloud', 'analytics'))
    .toMatchObject([{ kind: 'client-info', records: [{ kvuStatus: 'started', username: '', pcname: '' }] }]);

  const devices = () => bridge.invoke(EventsDescriptor.RequestConnectedDevices);
  await expect.poll(devices).toHaveLength(2);
  const [{ deviceId, productId }] = await devices();
  expect(
    await bridge.hears(NpsFeedbackEvents.SetNpsCount, () => bridge.send(NpsFeedbackEvents.GetNpsCount)),
  ).toEqual([2]);
  // `hears` gets the request as a callback, so the answer can't come before someone listens. Two
  // devices await a rating at first; rating one lowers the count from 2 to 1, and the ratings then
  // name that device's product alone.
  expect(
    await bridge.hears(NpsFeedbackEvents.SetNpsCount, () =>
      bridge.send(NpsFeedbackEvents.SetRating, deviceId),
    ),
  ).toEqual([1]);
  const [products] = await bridge.invoke(NpsFeedbackEvents.GetRatings);
  expect(products.filter((product) => product.has_Been_Rated).map(({ pid }) => pid)).toEqual([productId]);
});

test('a headset tells its wearer where the microphone belongs', async ({ program, bridge }) => {
  // The alert has to be switched on before the boom arm moves.
  await bridge.send(RendererEvents.SetItemStoreData, {
    key: 'MicrophonePositioningAlerts',
    value: true,
    locked: false,
  });
  const notices = async () => {
    const shown = await program.simulate<{ body: string }[]>('desktop', 'notices');
    return shown.map(({ body }) => body);
  };
  await expect
    .poll(async () => {
      await program.simulate('devices', 'setBoomArm', 1, false); // heard once the headset's log is on
      return notices();
    })
    .toContain('The microphone boom arm is incorrectly positioned. Please adjust the boom arm.');
});
