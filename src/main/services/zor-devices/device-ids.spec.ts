import type { DeviceType } from '@ostrel/morva-sdk';
import { expect, it } from 'vitest';

import { identify, idOf, parentIdOf } from './device-ids';

const connection = (deviceID: number, ESN: string, more: Partial<DeviceType> = {}) =>
  ({ deviceID, ESN, isNonZorDevice: false, ...more }) as DeviceType;

it.each<[string, ...Parameters<typeof identify>, id: RegExp]>([
  ['that is new has its number', connection(7, 'A'), [connection(1, 'B')], undefined, ['1'], /^7$/],
  ['that is there already keeps its id', connection(7, 'A'), [connection(1, 'A')], undefined, ['1'], /^1$/],
  ['that comes back keeps its id', connection(7, 'A'), [], '1', ['1'], /^1$/],
  ['without a serial number is nobody else', connection(7, ''), [connection(1, '')], undefined, ['1'], /^7$/],
  [
    'in update mode is nobody else',
    connection(7, 'UNKNOWN'),
    [connection(1, 'UNKNOWN')],
    undefined,
    ['1'],
    /^7$/,
  ],
  ['whose number is taken gets another id', connection(7, 'A'), [], undefined, ['7'], /^7-\d+$/],
])('a device %s', (_case, device, others, formerId, takenIds, id) => {
  identify(device, others, formerId, takenIds);
  expect(idOf(device)).toMatch(id);
});

it('knows a headset behind its dongle by the id of that, whichever comes first', () => {
  const [early, dongle, late] = [
    connection(8, 'A', { parentDeviceId: 7 }),
    connection(7, 'D'),
    connection(9, 'B', { parentDeviceId: 7 }),
  ];
  identify(early, [], undefined, []);
  identify(dongle, [early], '3', ['3', '8']);
  identify(late, [early, dongle], undefined, ['3', '8']);
  expect([early, late, dongle].map(parentIdOf)).toEqual(['3', '3', undefined]);
});
