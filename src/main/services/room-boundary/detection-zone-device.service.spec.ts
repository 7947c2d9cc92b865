/*
 * Checks that a camera's two boundaries, the one it starts with and the one in force, change
 * together or go back together when a write fails. Each test attaches a camera to newly started
 * device services and prepares failures there or in spies on the device. Results are mostly read
 * from the device itself through held(), not from the service under test, and a test clock
 * replaces the real wait for a lost answer.
 */
import { enumAPIReturnCode } from '@shared/models';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type DeviceServices, startDeviceServices } from '../../../../tests/support/device-services';
import { TestClock } from '../../../../tests/support/clock';
import { DetectionZoneDeviceService } from './detection-zone-device.service';

let clock: TestClock;
let desk: DeviceServices;
let zones: DetectionZoneDeviceService;
let camera: string;
beforeEach(async () => {
  desk = await startDeviceServices();
  clock = new TestClock();
  zones = new DetectionZoneDeviceService(desk.devices, { error: () => undefined }, clock);
  camera = await desk.attach('vidora-50');
});
afterEach(() => desk.end());

/**
 * Gives the boundary to start with first and the one in force second; the pairs expected below
 * follow this order.
 */
const held = async () => {
  const source = desk.devices.getDeviceType(camera)!;
  return [await source.getRoomBoundaryDefaultAsync(), await source.getRoomBoundaryAsync()];
};

it('gives a camera a boundary to start with and to use now, and takes it away', async () => {
  const boundary = { width: 250, depth: 300, name: 'Room' };
  // The id and the creation date are passed along but don't come back from the camera: only width,
  // depth and name do.
  await zones.setRoomBoundaryDefaultTemplate(camera, { ...boundary, id: '1', templateCreationDate: '' });
  expect(await held()).toEqual([boundary, boundary]);
  expect(await zones.getRoomBoundaryDefaultTemplate(camera)).toEqual(boundary);
  expect(await zones.resetRoomBoundary(camera)).toBe(true);
  expect(await held()).toEqual(Array(2).fill({ width: 0, depth: 0, name: '' }));
});

it('leaves the boundary in force alone when the camera refuses the first write', async () => {
  // The boundary to start with is written first, so its failure comes before the one in force is
  // touched.
  desk.commands.failNext(Number(camera), 'setRoomBoundaryDefaultAsync', enumAPIReturnCode.Device_WriteFail);
  const writing = zones.setRoomBoundaryDefaultTemplate(camera, { width: 250, depth: 300, name: 'Room' });
  await expect(writing).rejects.toMatchObject({ code: enumAPIReturnCode.Device_WriteFail });
  expect(await held()).toEqual(Array(2).fill({ width: 0, depth: 0, name: '' }));
  await expect(zones.resetRoomBoundary('9')).rejects.toThrow('Device type not found for deviceId 9');
});

it('lets a camera that refuses a boundary start with the former one', async () => {
  const [room, hall] = [
    { width: 250, depth: 300, name: 'Room' },
    { width: 500, depth: 500, name: 'Hall' },
  ];
  await zones.setRoomBoundaryDefaultTemplate(camera, room);
  // Hall has already been written as the boundary to start with when this second write fails, so
  // Room must be put back there.
  desk.commands.failNext(Number(camera), 'setRoomBoundaryAsync');
  await expect(zones.setRoomBoundaryDefaultTemplate(camera, hall)).rejects.toThrow();
  expect(await held()).toEqual([room, room]);

  // A failed read of the boundary to start with doesn't keep the new one from being applied.
  desk.commands.failNext(Number(camera), 'getRoomBoundaryDefaultAsync');
  await zones.setRoomBoundaryDefaultTemplate(camera, hall);
  expect(await held()).toEqual([hall, hall]);
});

describe('a camera that loses an answer', () => {
  const [room, hall] = [
    { width: 250, depth: 300, name: 'Room' },
    { width: 500, depth: 500, name: 'Hall' },
  ];
  beforeEach(() => zones.setRoomBoundaryDefaultTemplate(camera, room));

  const applyUnheard = async (call: 'setRoomBoundaryAsync' | 'setRoomBoundaryDefaultAsync') => {
    const source = desk.devices.getDeviceType(camera)!;
    // Bound before the spy is set, so that it reaches the real write and not the spy itself.
    const write = source[call].bind(source);
    const isWritten = new Promise<void>((resolve) => {
      vi.spyOn(source, call).mockImplementationOnce(async (boundary) => {
        await write(boundary);
        resolve();
        // The camera has taken the boundary, but its answer never comes. Only this one call is
        // silent; a later write goes through as usual.
        return new Promise(() => undefined);
      });
    });
    // Both outcomes become words at once, so a refusal while the clock moves is no unhandled
    // rejection.
    const applying = zones.setRoomBoundaryDefaultTemplate(camera, hall).then(
      () => 'applied',
      () => 'refused',
    );
    // The clock moves only once the write is done, so the five seconds cover nothing but the
    // missing answer.
    await isWritten;
    await clock.pass(5_000);
    return applying;
  };

  it.each(['setRoomBoundaryAsync', 'setRoomBoundaryDefaultAsync'] as const)(
    'to %s has applied the boundary all the same',
    async (call) => {
      // Silence is not taken for a refusal: the camera holds Hall with 500 by 500, and that
      // decides.
      expect(await applyUnheard(call)).toBe('applied');
      expect(await held()).toEqual([hall, hall]);
    },
  );

  it('and refuses to tell how it stands goes back to the former boundary', async () => {
    const source = desk.devices.getDeviceType(camera)!;
    // The first read gives the former boundary and the second fails. Later reads reach the device
    // again, so held() shows its real state.
    vi.spyOn(source, 'getRoomBoundaryAsync').mockResolvedValueOnce(room).mockRejectedValueOnce(new Error());
    expect(await applyUnheard('setRoomBoundaryAsync')).toBe('refused');
    expect(await held()).toEqual([room, room]);
  });
});
