/*
 * Checks when people are asked to rate their devices, with simulated devices, a test clock and
 * real storage in a temporary folder. Names that were asked about and counts of unrated devices
 * are gathered in two lists. The tests let days pass in one go and then compare the whole list, so
 * a question too many shows up as well as a missing one.
 */
import { appSettingKeys, type MorvaAppSetting } from '@shared/models';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { appSettingsOver } from '../../../../tests/support/app-settings';
import { TestClock } from '../../../../tests/support/clock';
import { type DeviceServices, startDeviceServices } from '../../../../tests/support/device-services';
import { NpsService } from './nps.service';
import { StorageService } from '../settings/storage.service';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

let folder: string;
let storage: StorageService;
let services: DeviceServices;
let clock: TestClock;
let asked: string[];
let counts: number[];

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'feedback-'));
  storage = new StorageService({ error: () => undefined }, folder);
  services = await startDeviceServices();
  clock = new TestClock(Date.parse('2026-03-01T10:00:00'));
  asked = [];
  counts = [];
});
afterEach(async () => {
  await services.end();
  rmSync(folder, { recursive: true });
});

/**
 * Each call builds a new service over the same storage, devices and clock, which is how a test
 * plays a restart.
 */
const start = () =>
  new NpsService(
    storage,
    appSettingsOver(storage),
    services.devices,
    { showNpsTimerNotification: (name) => void asked.push(name) },
    { SetCountNPS: (count) => void counts.push(count), UpdateDevicesNPS: () => undefined },
    { isFeatureEnabled: async () => false },
    clock,
  );

const set = (key: string, value: MorvaAppSetting['value']) =>
  storage.setItem(key, { key, value, locked: false });

it('asks twice for each product, after the days that the settings tell, until it is rated', async () => {
  // Shortens the wait for the second question to 3 days, well within the 60 that pass at the end.
  set(appSettingKeys.KEY_NPS_DAYSBETWEEN_2nd, 3);
  const feedback = start();
  const headset = await services.attach('altus-65');
  await services.attach('altus-65', { ESN: 'another' });
  await services.attach('solva-710');
  // Devices are counted, not products: two of one kind and one of another make 3, though questions
  // are asked for two products only.
  expect(counts.at(-1)).toBe(3);

  await clock.pass(30 * DAY);
  expect(asked).toEqual([]);
  await clock.pass(HOUR); // it looks every half hour
  expect(asked).toEqual(['Morva Altus 65', 'Morva Solva 710']);

  feedback.setNpsRating(headset);
  // One rating covers both headsets of that product, so the count drops from 3 to 1.
  expect(counts.at(-1)).toBe(1);
  await clock.pass(60 * DAY);
  // The unrated product is asked about a second time, and no third time in all those days.
  expect(asked).toEqual(['Morva Altus 65', 'Morva Solva 710', 'Morva Solva 710']);
});

it('waits with the question while notices are off, also over a restart', async () => {
  start();
  await services.attach('altus-65');
  set(appSettingKeys.KEY_PALLEX_NOTIFICATIONS, false);
  await clock.pass(40 * DAY);
  expect(asked).toEqual([]);

  // The first question has been due for 10 days by now. The new service has to know that from the
  // storage, as it never saw the device being attached.
  start();
  set(appSettingKeys.KEY_PALLEX_NOTIFICATIONS, true);
  // Either of the two settings is enough to hold the question back, so this one is tried while the
  // other is on.
  set(appSettingKeys.KEY_ENABLE_FEEDBACK, false);
  await clock.pass(HOUR);
  expect(asked).toEqual([]);
  set(appSettingKeys.KEY_ENABLE_FEEDBACK, true);
  await clock.pass(HOUR);
  expect(asked).toEqual(['Morva Altus 65']);
});

it('asks no more often on a full disk', async () => {
  start();
  await services.attach('altus-65');
  rmSync(folder, { recursive: true });
  // With a file in place of the folder nothing can be stored. The question falls due after 30 of
  // the 31 days, and the checks in the day that is left must not repeat it.
  writeFileSync(folder, 'a file where the folder was');
  await clock.pass(31 * DAY);
  expect(asked).toEqual(['Morva Altus 65']);
});

it('counts the unrated devices anew when one goes, and ignores a rating of none', async () => {
  const feedback = start();
  const id = await services.attach('altus-65');
  services.commands.detach(Number(id));
  await expect.poll(() => counts).toEqual([1, 0]);
  // The device is gone, so its id leads to no product: the count isn't sent again and the stored
  // entry stays unrated.
  feedback.setNpsRating(id);
  expect(counts).toEqual([1, 0]);
  expect(feedback.getStoredNpsDevicesList().connectedDevices).toMatchObject([{ has_Been_Rated: false }]);
});
