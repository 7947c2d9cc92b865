import { appSettingKeys, type FirmwareVersionBundle } from '@shared/models';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { TestClock } from '../../../../tests/support/clock';
import { FirmwareSchedulerService } from './firmware-scheduler.service';
import { StorageService } from '../settings/storage.service';

const MINUTE = 60_000;
const version = (self: string, child = ''): FirmwareVersionBundle => ({ self, child, components: [] });
const altus = {
  deviceId: '1',
  serialNumber: 'S.1',
  deviceName: 'Altus',
  updateOptions: [],
  requiredFirmVer: version('2.0.0'),
};

let folder: string;
let clock: TestClock;
let events: string[];
let settings: Partial<Record<string, unknown>>;
/** All settings are prescribed. */
let locked: boolean;
let scheduler: FirmwareSchedulerService;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'schedules-'));
  clock = new TestClock();
  events = [];
  settings = {
    [appSettingKeys.KEY_FIRMWARE_AUTOUPDATE]: true,
    [appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL]: '00-23',
  };
  locked = false;
  scheduler = startProgram();
});
afterEach(() => rmSync(folder, { recursive: true }));

function startProgram(): FirmwareSchedulerService {
  const logging = { info: () => undefined, error: () => undefined };
  const appSettings = { getSetting: (key: string) => ({ value: settings[key] as boolean, locked }) };
  return new FirmwareSchedulerService(new StorageService(logging, folder), logging, appSettings, clock);
}

const plan = (service = scheduler) =>
  service.scheduleFirmwareUpdateAfter(5, altus, {
    start: () => void events.push('start'),
    remind: (device, timeLeft) => void events.push(`${device} in ${timeLeft}`),
  });

const minutesLeft = (service = scheduler) =>
  service.currentSchedules.map(({ updateAt }) => (updateAt.getTime() - clock.now()) / MINUTE);

it('reminds once and starts in time', async () => {
  plan();
  plan();
  await clock.pass(4 * MINUTE);
  expect(events).toEqual(['Altus in 5 minutes']);
  await clock.pass(MINUTE);
  expect(events).toEqual(['Altus in 5 minutes', 'start']);
});

it('takes a plan up again when the device or the program comes back, without a gain of time', async () => {
  plan();
  await clock.pass(2 * MINUTE);
  scheduler.cancelScheduledUpdate(altus.serialNumber);
  await clock.pass(MINUTE);
  plan();
  expect(minutesLeft()).toEqual([2]);

  const restarted = startProgram();
  await clock.pass(60 * MINUTE);
  plan(restarted);
  expect(minutesLeft(restarted)).toEqual([1]);
});

it('keeps the dates of an update that the user puts off', async () => {
  plan();
  const [{ firstScheduleUpdate }] = scheduler.currentSchedules;
  await clock.pass(2 * MINUTE);
  scheduler.postpone(60, altus.serialNumber);
  expect(minutesLeft()).toEqual([60]);
  scheduler.cancelScheduledUpdate(altus.serialNumber);
  plan();
  expect(scheduler.currentSchedules).toEqual([expect.objectContaining({ firstScheduleUpdate })]);
  expect(minutesLeft()).toEqual([60]);
  await clock.pass(2 * MINUTE);
  expect(events).toEqual(['Altus in 5 minutes', 'Altus in 1 hour']);
});

it('never offers a refused version by itself again, but the next one', () => {
  plan();
  scheduler.denyAutomaticUpdate(altus.serialNumber, altus.requiredFirmVer);
  plan();
  plan(startProgram());
  expect(scheduler.currentSchedules).toEqual([]);
  expect(scheduler.findObjection(altus.serialNumber, version('2.0.0', '1.0.0'))).toBeUndefined();
  expect(scheduler.findObjection(altus.serialNumber, version('2.0.1'))).toBeUndefined();
});

it('asks nobody who has refused a version once automatic updates are prescribed', () => {
  scheduler.denyAutomaticUpdate(altus.serialNumber, altus.requiredFirmVer);
  locked = true;
  plan();
  expect(minutesLeft()).toEqual([5]);
});

it('starts nothing while the computer sleeps, and gives the user a minute afterwards', async () => {
  plan();
  scheduler.scheduleFirmwareUpdateAfter(
    240,
    { ...altus, serialNumber: 'S2' },
    { start: () => void events.push('late') },
  );
  scheduler.halt();
  await clock.pass(30 * MINUTE);
  expect(events).toEqual([]);
  scheduler.resume();
  expect(minutesLeft()).toEqual([1, 210]);
  await clock.pass(MINUTE);
  expect(events).toEqual(['Altus in 1 minute', 'start']);
  scheduler.resume(); // some systems wake twice
  scheduler.postpone(240, 'S2');
  await clock.pass(239 * MINUTE);
  expect(events).not.toContain('late');
});

it.each([
  ['the user puts it off', () => scheduler.postpone(240, altus.serialNumber)],
  ['the computer sleeps', () => scheduler.halt()],
  ['the hours change', () => (settings[appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL] = '20-22')],
])('starts nothing outside the allowed hours when %s', async (_reason, happen) => {
  settings[appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL] = '08-11';
  plan();
  happen();
  await clock.pass(3 * 60 * MINUTE);
  scheduler.resume();
  await clock.pass(2 * MINUTE);
  expect(events).not.toContain('start');
  const [{ updateAt }] = scheduler.currentSchedules;
  expect([8, 20]).toContain(updateAt.getHours());
  await clock.pass(updateAt.getTime() - clock.now());
  expect(events).toContain('start');
});

it('puts off an update whose hours are changed while its firmware is fetched', async () => {
  let due = AbortSignal.abort();
  scheduler.scheduleFirmwareUpdateAfter(5, altus, { start: (_deviceId, signal) => (due = signal) });
  await clock.pass(5 * MINUTE);
  expect(due.aborted).toBe(false);
  settings[appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL] = '20-22';
  scheduler.handleAutoUpdateSettingChange();
  expect([due.aborted, scheduler.currentSchedules[0].updateAt.getHours()]).toEqual([true, 20]);
});

it('tells at once when an update comes after all that the new hours put off', () => {
  plan();
  settings[appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_INTERVAL] = '20-22';
  scheduler.handleAutoUpdateSettingChange();
  // At the same minute: thousands of computers would begin on the hour.
  const [{ updateAt }] = scheduler.currentSchedules;
  expect([updateAt.getHours(), updateAt.getMinutes()]).toEqual([20, 5]);
});

it('drops all plans when automatic updates are switched off, but not what the user asked for', async () => {
  plan();
  const requested = { ...altus, serialNumber: 'S2' };
  scheduler.scheduleRequestedUpdate(10, requested, {
    start() {
      scheduler.forgetScheduledUpdate(requested.serialNumber);
      events.push('requested');
    },
  });
  settings[appSettingKeys.KEY_FIRMWARE_AUTOUPDATE] = false;
  scheduler.handleAutoUpdateSettingChange();
  scheduler.dropAutomaticUpdate(requested.serialNumber);
  expect(scheduler.currentSchedules.map(({ serialNumber }) => serialNumber)).toEqual(['S2']);
  await clock.pass(10 * MINUTE);
  expect(events).toEqual(['requested']);
  settings[appSettingKeys.KEY_FIRMWARE_AUTOUPDATE] = true;
  plan();
  expect(minutesLeft()).toEqual([5]);
});
