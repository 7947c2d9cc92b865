/*
 * Drives camera detection through the device services that the test support starts, with a
 * simulated camera API whose events are sent by desk.cameraCommands. The outcome is read back from
 * what was pushed to windows, from the device list and from the recorded uses and log. A test
 * begins with a fresh desk that counts people at the level "Full", with an interval of 60 s on a
 * clock that the tests move by hand.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';

let desk: DeviceServices;
const start = async (settings: Record<string, number | string> = {}) => {
  desk = await startDeviceServices({
    settings: { PeopleCountInterval: 60_000, OndrixAnalyticsLevel: 'Full', ...settings },
  });
};
beforeEach(() => start());
afterEach(async () => {
  vi.unstubAllEnvs();
  await desk.end();
});

const streamingTold = () => desk.pushed('DeviceStreamingStatusUpdated');
const settle = () => until(() => true);

it('lists a camera under its path for as long as it is there', async () => {
  const path = await desk.attachCamera('vidora-20');
  expect(desk.devices.getDevice(path)).toMatchObject({
    deviceId: path,
    deviceName: 'Morva Vidora 20',
    firmwareVersion: { self: '1.4.2' },
    streamingStatus: { isStreaming: false, peopleCount: 0 },
  });
  desk.cameraCommands.detach(path);
  await until(() => desk.devices.getAllDevices().length === 0);
  expect(desk.pushed('device-dettached')).toEqual([[path]]);
});

it('tells windows, registry and activity when a camera is used', async () => {
  const path = await desk.attachCamera('vidora-20');
  desk.cameraCommands.setStreaming(path, true);
  await settle();
  expect(streamingTold()).toEqual([[path, { isStreaming: true }]]);
  expect(await desk.devices.getDeviceStreamingStatus(path)).toBe(true);
  expect(await desk.activity.isDeviceBusy(path)).toBe(true);
  expect(desk.uses).toEqual([[path, true]]);
});

it('reports the median of each camera by itself, once in an interval', async () => {
  const [one, other] = [await desk.attachCamera('vidora-20'), await desk.attachCamera('vidora-10')];
  // Only the last push is compared, so a count that is held back shows up as the push before it,
  // whichever camera that was.
  const count = async (path: string, ...counts: (number | undefined)[]) => {
    for (const people of counts) desk.cameraCommands.setPeople(path, people);
    await settle();
    return streamingTold()
      .splice(-1)
      .map(([id, status]) => [
        id === one ? 'one' : 'other',
        (status as { peopleCount?: number }).peopleCount,
      ]);
  };
  expect(await count(one, undefined)).toEqual([['one', undefined]]);
  expect(await count(other, 7)).toEqual([['other', 7]]);
  // The interval of this camera began with its first report, so 9, 2 and 10 are kept and the last
  // push is still the 7 of the other one.
  expect(await count(one, 9, 2, 10)).toEqual([['other', 7]]);
  await desk.clock.pass(60_000);
  // The new 3 joins the kept counts: 2, 3, 9, 10 have the median (3 + 9) / 2 = 6. Without it the
  // median would be 9.
  expect(await count(one, 3)).toEqual([['one', 6]]);
  await desk.clock.pass(60_000);
  // The counts of the reported interval are gone, so 4 stands alone.
  expect(await count(one, 4)).toEqual([['one', 4]]);
  expect(await count(other, 1)).toEqual([['other', 1]]);
  expect(desk.uses.at(-1)).toEqual([other, false, 1]);
});

it('counts people at the analytics level "Full" only, from the moment that it is set', async () => {
  // The desk from beforeEach already runs at "Full", so it has to end before one with another
  // level starts.
  await desk.end();
  await start({ OndrixAnalyticsLevel: 'Basic' });
  const path = await desk.attachCamera('vidora-20');
  desk.cameraCommands.setPeople(path, 3);
  await settle();
  expect(streamingTold()).toEqual([]);

  desk.around.settings.OndrixAnalyticsLevel = 'Full';
  // Changing the value is not enough: the service reads the level again when this event comes.
  desk.appSettings.onApplicationSettingsUpdated.next();
  await settle();
  desk.cameraCommands.setPeople(path, 4);
  await settle();
  expect(streamingTold()).toEqual([[path, { isStreaming: false, peopleCount: 4 }]]);
});

it('does without cameras when their API is broken', async () => {
  vi.stubEnv('SIMULATED_CAMERA_API', 'broken');
  await desk.videoPlugin.startDetection();
  expect(desk.errors()).toEqual([['VideoPluginService', 'createCameraApi failed', expect.any(Error)]]);
});

it('does not hold up the start of the program when the camera API is silent', async () => {
  vi.stubEnv('SIMULATED_CAMERA_API', 'silent');
  const starting = desk.videoPlugin.startDetection();
  // Just as long as the service waits for the API, so the start goes on although the API never
  // answered.
  await desk.clock.pass(5_000);
  await starting;
  expect(desk.log.at(-1)).toMatchObject({ level: 'warn' });
});
