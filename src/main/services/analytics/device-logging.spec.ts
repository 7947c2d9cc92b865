/*
 * Feeds `DeviceLogging` one raw log text at a time and checks what it passes on. `hear` attaches a
 * device, logs the text and returns one list that both stubs write to: an array for a posted
 * event, a boolean for a word to the notifier.
 */
import { expect, it, onTestFinished } from 'vitest';
import { startDeviceServices } from '../../../../tests/support/device-services';
import { type MorvaDeviceEvent } from './analytics-events';
import { DeviceLogging } from './device-logging';

async function hear(rawData: string | undefined, gone = false) {
  const services = await startDeviceServices();
  onTestFinished(() => services.end());
  const deviceID = Number(await services.attach('altus-65'));
  const told: unknown[] = [];
  const analytics = {
    postDeviceEventsAsync: async (events: readonly MorvaDeviceEvent[]) =>
      void told.push(
        ...events.map((event) => [
          event.eventType,
          event.eventPayload0,
          event.eventPayload1,
          event.eventPayload2,
        ]),
      ),
  };
  const notifier = { showBoomPositionNotification: (isGood: boolean) => void told.push(isGood) };
  const logging = new DeviceLogging(notifier, analytics, services.devices);
  // No device has the number 99, so `log` returns before it posts.
  await logging.log({ deviceID: gone ? 99 : deviceID }, { 'Raw data': rawData });
  return told;
}

it.each([
  ['01 01 01', [[1, 1, 1, 0], true]],
  ['1 1 0 ff', [[1, 1, 0, 255], false]],
  ['01 01', [[1, 1, NaN, 0], false]],
  ['0x1 0X1 1', [[1, 1, 1, 0], true]],
  ['01  01 01', [[1, NaN, 1, 1]]],
  ['02 01 01', [[2, 1, 1, 0]]],
  ['01 02 01', [[1, 2, 1, 0]]],
  ['', []],
  [undefined, []],
])(
  'hears "%s" as a record, and as the place of the microphone arm where it is one',
  async (rawData, told) => {
    // The parts are read in base 16, so `ff` becomes 255; two blanks in a row leave an empty part,
    // which becomes NaN.
    expect(await hear(rawData)).toEqual(told);
  },
);

it('ignores a device that has gone', async () => expect(await hear('01 01 01', true)).toEqual([]));
