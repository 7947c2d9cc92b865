/*
 * Walks one DevicePlaces through three devices, an update of the second and its unplugging, and
 * checks the places answered on the way.
 */
import { expect, it } from 'vitest';
import { DevicePlaces } from './device-places';

const device = (deviceId: string, serialNumber: string, isInFirmwareUpdateMode = false) => ({
  deviceId,
  serialNumber,
  isInFirmwareUpdateMode,
});

it('lists a device where it was, in update mode and after its update, and one that was unplugged as the newest', () => {
  const places = new DevicePlaces();
  const [first, second, third] = ['1', '2', '3'].map((id) => places.of(device(id, `A${id}`)));
  expect(first < second && second < third).toBe(true);

  places.leave('2', true);
  // The serial number matches none; update mode alone gives it the place that was left last, here
  // 2.
  expect(places.of(device('4', 'UNKNOWN', true))).toBe(second);
  places.leave('4', true);
  expect(places.of(device('5', 'A2'))).toBe(second);

  places.leave('5', false);
  expect(places.of(device('6', 'A2'))).toBeGreaterThan(third);
});
