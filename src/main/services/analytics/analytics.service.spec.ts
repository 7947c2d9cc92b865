/*
 * Runs the analytics service against a test collector, with the real HTTP, storage and package
 * services around it and a clock that the tests move by hand. `install` builds the services, and
 * `start` also fetches the package and waits for the first record to arrive. Tests then hand in
 * records, pass time or ask for an immediate post, and look at the batches the collector took and
 * at the lines in `log`. Clock time is simulated but the requests are not, so results that nobody
 * awaits are polled for.
 */
import { appSettingKeys, type BatteryStatus, type MorvaAppSetting, OS, timing } from '@shared/models';
import { app } from 'electron';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { NEVER } from 'rxjs';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { appSettingsOver } from '../../../../tests/support/app-settings';
import { TestClock } from '../../../../tests/support/clock';
import { openCloud, type TestCloud } from '../../../../tests/support/cloud';
import {
  createBatteryEvent,
  createDeviceEvent,
  createSoftphoneEvent,
  createStreamingEvent,
  type MorvaSoftphoneEvent,
} from './analytics-events';
import { DeviceAdapter } from '../devices/device-adapter';
import { getSystemInfoStart } from './system-info';
import { UvcDevice, type UvcDeviceSource } from '../devices/uvc-device';
import { HttpService } from '../cloud/http.service';
import { LoggerFactory } from '../logging/logger-factory';
import { PackageConfigurationService } from '../cloud/package-configuration.service';
import { StorageService } from '../settings/storage.service';
import { AnalyticsService } from './analytics.service';

let cloud: TestCloud;
let folder: string;
let clock: TestClock;
let storage: StorageService;
let log: string[];

const camera = new DeviceAdapter(
  new UvcDevice({
    deviceID: '/dev/video0',
    name: 'Vidora 10',
    serial: 'V10',
    pid: 1,
    vid: 2,
  } as UvcDeviceSource),
);
const sdkDevice = { deviceName: 'Altus', ESN: 'A1', productID: 3, vendorID: 4, variant: '05' };
const battery = { levelInPercent: 40 } as BatteryStatus;

/**
 * All levels write to the same list, so a test can look for a text without knowing its level.
 * `write` reads `log` at each call, which lets a test empty it by assigning a new array.
 */
const logging = {
  info: write,
  warn: write,
  error: write,
  analyticsError: write,
  clearOldLogs: async () => true,
};
function write(...values: unknown[]): void {
  log.push(values.join(' '));
}

beforeEach(async () => {
  cloud = await openCloud();
  folder = mkdtempSync(join(tmpdir(), 'analytics-'));
  // Has to come before the services are built, so that whatever asks Electron for the user data
  // folder gets the temporary one.
  app.setPath('userData', folder);
  clock = new TestClock();
  log = [];
  storage = new StorageService(logging, folder);
});
afterEach(async () => {
  await cloud.close();
  rmSync(folder, { recursive: true });
});

/** The services as they are before the program has asked for its package. */
function install(patienceMs?: number) {
  const deployment = {
    initialize: () => undefined,
    managedByOndrix: true,
    ondrixUrl: cloud.address,
    packageToken: 'PACKAGE-1',
    operatingSystem: OS.Windows,
  };
  const http = new HttpService(patienceMs);
  const windows = {
    setTrayMode: async () => undefined,
    UpdateShowFeedback: () => undefined,
    updateTitle: () => undefined,
  };
  const settings = appSettingsOver(storage);
  const packages = new PackageConfigurationService(
    deployment,
    settings,
    http,
    logging,
    storage,
    windows,
    { computerWakeUp$: NEVER },
    clock,
  );
  const loggers = new LoggerFactory();
  const analytics = new AnalyticsService(settings, packages, http, logging, loggers, clock);
  return { packages, analytics };
}

/**
 * The start record has been posted when this returns, so the collector has already heard one
 * analytics post and one request for a token. Counts in the tests below include them.
 */
async function start(patienceMs?: number) {
  const { packages, analytics } = install(patienceMs);
  await packages.initialize();
  await expect.poll(() => collected('client-info')).toHaveLength(1);
  return analytics;
}

/**
 * Writes straight to the storage beneath the settings; the service looks up the logging level at
 * each call, so a new value counts from the next record on.
 */
const set = (key: string, value: MorvaAppSetting['value']) =>
  storage.setItem(key, { key, value, locked: false });

const softphones = (...ids: string[]) => ids.map((id) => createSoftphoneEvent(id, id));

/** The batches that the collector has taken. */
const collected = (kind: string) =>
  cloud.analytics().flatMap((post) => (post.kind === kind ? [post.records] : []));
/**
 * Gives one string per batch: 'first,later' is a single post with two records, while 'first',
 * 'later' are two posts.
 */
const collectedSoftphones = () =>
  collected('softphone-info').map((batch) =>
    (batch as MorvaSoftphoneEvent[]).map(({ softphoneId }) => softphoneId).join(),
  );

/**
 * Sets off a round but can't tell when its posts are finished, because the service doesn't hand
 * out that promise.
 */
const nextRound = () => clock.pass(timing.EVENT_POST_INTERVAL);
const logged = (text: string) =>
  expect.poll(() => log.filter((line) => line.includes(text)), { timeout: 3_000 }).not.toEqual([]);

it('collects no more than the administrator allows', async () => {
  const analytics = await start();
  // The number marks the round in which a record was collected, so the result shows which setting
  // let it through.
  const use = async (peopleCount: number) => {
    await analytics.postDeviceBatteryEventsAsync([createBatteryEvent(sdkDevice, battery)]);
    await analytics.postDeviceEventsAsync([createDeviceEvent(camera, 1, peopleCount, 0, 0)]);
    await analytics.postDeviceStreamingEventsAsync([createStreamingEvent(camera, true, peopleCount)]);
  };
  await use(1);
  set(appSettingKeys.KEY_ANALYTICS_LOGGING_LEVEL, 'Full');
  await use(2);
  set(appSettingKeys.KEY_ANALYTICS_LOGGING_LEVEL, 'Basic');
  await use(3);
  // The level is back at 'Basic' by now, yet the records of the second round still go out:
  // permission is checked when a record is handed in, not when it is posted.
  await nextRound();
  await expect.poll(() => collected('streaming-events')).toMatchObject([[{ peoplecount: 2 }]]);
  expect(collected('device-usage')).toMatchObject([[{ eventPayload0: 2 }]]);
  // The three battery records look alike, so here it is the length of the batch that shows that
  // only one was taken.
  expect(collected('device-info')).toMatchObject([[{ battery: { level: 40 } }]]);
});

it.each([
  // trouble, what the log says, what arrives once it is over
  ['deny', 'returned with 401 the request could not be performed', ['later']],
  ['refuse', 'returned with 503 could not post 1 event', ['later']],
  ['reject', 'returned with 403 the ClientToken was not allowed to post data', ['first,later']],
  ['gone', 'returned with ConnectionError could not post 1 event', ['first,later']],
  ['silent', 'returned with ConnectionError could not post 1 event', ['first', 'first,later']],
  ['nonsense', 'posted 1 event', ['first', 'later']],
] as const)('goes on after a collector in trouble: %s', async (trouble, text, arrived) => {
  // The silent collector takes the batch but doesn't answer, so the client has to give up first. A
  // patience of 700 ms keeps that within the 3 seconds that `logged` waits. The client can't know
  // that the batch arrived, which is why 'first' turns up twice in that row.
  const analytics = await start(trouble === 'silent' ? 700 : undefined);
  cloud.trouble(trouble, 'analytics');
  await analytics.postSoftphoneEventsAsync(softphones('first'));
  // Posting the start record logs "posted 1 event" as well, which would satisfy the 'nonsense' row
  // before its own post had happened.
  log = [];
  await nextRound();
  await logged(text);

  cloud.recover();
  await analytics.postSoftphoneEventsAsync(softphones('later'));
  // One failure doesn't cause a pause yet, so the very next round may post again.
  await nextRound();
  await expect.poll(collectedSoftphones).toEqual(arrived);
});

it('asks for another token when the collector refuses the one it has', async () => {
  const analytics = await start();
  cloud.trouble('reject', 'analytics');
  // With `true` the caller waits for the post itself, so its failure comes back here instead of
  // going to the log only.
  await expect(analytics.postSoftphoneEventsAsync(softphones('one'), true)).rejects.toThrow('rejected token');
  await expect.poll(() => cloud.heard('token')).toHaveLength(2);
  cloud.recover();
  // An empty list adds nothing but still flushes the queue, which sends the record left over from
  // the refused post.
  await analytics.postSoftphoneEventsAsync([], true);
  const tokens = cloud.heard('analytics').map(({ headers }) => headers['client-token']);
  // The start record and the refused post carried the first token, the last post the new one.
  expect(new Set(tokens).size).toBe(2);
  expect(collectedSoftphones()).toEqual(['one']);
});

it('leaves a busy collector alone for a while', async () => {
  const analytics = await start();
  cloud.trouble('busy', 'analytics');
  // The call resolves although the collector took nothing: a batch that meets a busy collector is
  // given up, and only later records wait for the end of the pause.
  await analytics.postSoftphoneEventsAsync(softphones('dropped'), true);
  cloud.recover();
  await analytics.postSoftphoneEventsAsync(softphones('kept'), true);
  expect(collectedSoftphones()).toEqual([]);
  await clock.pass(timing.EVENT_POST_BACKOFF_TIMER);
  await analytics.postSoftphoneEventsAsync([], true);
  expect(collectedSoftphones()).toEqual(['kept']);
});

it('sends nothing twice and loses nothing that comes during a post', async () => {
  const analytics = await start();
  const first = analytics.postSoftphoneEventsAsync(softphones('a'), true);
  // The start record is the first post and 'a' the second. Waiting for it makes sure that 'a' is
  // on its way before the others are handed in.
  await expect.poll(() => cloud.heard('analytics')).toHaveLength(2);
  const others = ['b', 'c'].map((id) => analytics.postSoftphoneEventsAsync(softphones(id), true));
  // Three more flushes now compete with the one in progress: those for 'b' and 'c' and the one of
  // the regular round. None may send 'a' again, and the two new records share one batch.
  await Promise.all([first, ...others, nextRound()]);
  expect(collectedSoftphones()).toEqual(['a', 'b,c']);
});

it('takes a repeated report of a device once, until it has been posted', async () => {
  const analytics = await start();
  set(appSettingKeys.KEY_ANALYTICS_LOGGING_LEVEL, 'Full');
  // `type` is part of what makes two reports the same, `detail` is not. So report(1, 0) and
  // report(1, 1) count as one, and the first of them is kept.
  const report = (type: number, detail: number) => createDeviceEvent(camera, type, 1, detail, 0);
  await analytics.postDeviceEventsAsync([report(1, 0), report(1, 1), report(2, 0)]);
  await analytics.postDeviceEventsAsync([report(2, 1), report(1, 2)], true);
  // The earlier report of type 1 has left the queue by now, so the same key is taken again.
  await analytics.postDeviceEventsAsync([report(1, 3)], true);
  expect(collected('device-usage')).toMatchObject([
    [
      { eventType: 1, eventPayload1: 0 },
      { eventType: 2, eventPayload1: 0 },
    ],
    [{ eventType: 1, eventPayload1: 3 }],
  ]);
});

it('keeps the newest 500 records of a kind until there is a collector', async () => {
  const { packages, analytics } = install();
  const ids = Array.from({ length: 501 }, (_, index) => String(index));
  await analytics.postSoftphoneEventsAsync(softphones(...ids));
  await nextRound();
  // Comparing the whole log also shows that the purge is reported once, although a round trims a
  // queue both at its start and before its flush, and that no post was tried.
  expect(log).toEqual(['AnalyticsService purgeQueue purged 1 oldest events from the queue']);

  await packages.initialize();
  cloud.trouble('gone', 'analytics');
  // Application records are posted first, so this one meets the failure and the round never gets
  // to posting the softphones.
  await analytics.postApplicationEventsAsync([getSystemInfoStart('1', false)]);
  await analytics.postSoftphoneEventsAsync(softphones('501', '502'));
  log = [];
  await nextRound();
  await logged('purged 2 oldest'); // though the round ends with the first queue
  cloud.recover();
  await nextRound();
  // The first purge dropped '0' and left 500 records. With '501' and '502' there were 502, so the
  // second dropped '1' and '2', which leaves '3' to '502'.
  await expect.poll(collectedSoftphones).toEqual([ids.slice(3).concat('501', '502').join()]);
});

it.each([
  ['120000', 120_000],
  [true, timing.APP_CONFIGURATION_ANALYTICS_HEARTBEAT],
  [59_999, timing.APP_CONFIGURATION_ANALYTICS_HEARTBEAT],
  [2 ** 31, timing.APP_CONFIGURATION_ANALYTICS_HEARTBEAT],
  ['often', timing.APP_CONFIGURATION_ANALYTICS_HEARTBEAT],
])('with a heartbeat of %j it tells every %d ms that the program runs', async (stored, period) => {
  // Has to be stored before `install`, because the service reads the period once, in its
  // constructor.
  set(appSettingKeys.KEY_HEARTBEAT_FREQUENCY, stored);
  const { packages } = install();
  const beats: number[] = [];
  const begin = clock.now();
  packages.applicationAnalyticsEventReady.subscribe(() => beats.push(clock.now() - begin));
  await clock.pass(2 * period + 60_000);
  // Each beat comes a minute after its timer, as the service waits for the network first. With
  // '120000' the timer fires at 120,000 and 240,000 ms, and the beats follow at 180,000 and
  // 300,000 ms, the last moment the clock reaches.
  expect(beats).toEqual([period + 60_000, 2 * period + 60_000]);
});
