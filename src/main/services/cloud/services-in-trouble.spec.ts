/*
 * Counts how many requests a test cloud hears in two days while two of its services are in
 * trouble. Each case starts the program with its troubles, makes requests with Firmware in their
 * address wait for the others, and lets the time run until it's over or 500 requests have come.
 * startProgram fills updates, on which answersLast and the test itself depend, so it has to come
 * first.
 */
import { setTimeout } from 'node:timers/promises';
import { afterEach, expect, it, vi } from 'vitest';
import { type TestCloud } from '../../../../tests/support/cloud';
import { startUpdates, type Updates } from '../../../../tests/support/updates';
import { AnalyticsService } from '../analytics/analytics.service';
import { HttpService } from './http.service';

let updates: Updates;
afterEach(() => updates.end());

type Trouble = Parameters<TestCloud['trouble']>;

const DAY = 24 * 3_600_000;

/** An ordinary morning, but for what is in trouble. */
async function startProgram(troubles: Trouble[]): Promise<void> {
  updates = await startUpdates((cloud) => {
    for (const trouble of troubles) cloud.trouble(...trouble);
  });
  const { appSettings, packageConfiguration, http, clock } = updates;
  const silent = () => undefined;
  const logging = { info: silent, warn: silent, error: silent, analyticsError: silent };
  const loggers = {
    createAnalyticsEventsLogger: () => ({ logSuccessfulEvents: silent, logFailedEvents: silent }),
  };
  new AnalyticsService(appSettings, packageConfiguration, http, logging, loggers as never, clock);
  packageConfiguration.buildSystemStartEvent();
  await updates.attach('altus-75');
  await updates.service.checkCloudForUpdate();
}

/** While one service answers last, and another can't be reached, the network seems to be back again and again. */
function answersLast(subject: string): void {
  // Taken from the prototype, because updates.http.get is replaced below: calling that one from
  // inside the replacement would lead back into it.
  const { get } = HttpService.prototype;
  let others = 0;
  vi.mocked(updates.http.get).mockImplementation(async function (this: HttpService, url) {
    if (!url.includes(subject)) {
      others++;
      return get.call(this, url).finally(() => others--);
    }
    // Waits once before it looks, so that requests made in the same moment are already counted.
    // The count goes down after failures too; otherwise one refused request would keep this loop
    // running for good.
    do await setTimeout(1);
    while (others);
    return get.call(this, url);
  });
}

// Thousands of computers do the same.
it.each<Trouble[]>([
  [
    ['gone', 'application'],
    ['refuse', 'firmware'],
  ],
  [
    ['refuse', 'configuration'],
    ['gone', 'application'],
  ],
  [
    ['refuse', 'token'],
    ['gone', 'firmware'],
  ],
  [
    ['gone', 'analytics'],
    ['break', 'files'],
  ],
])('asks fewer than 500 times in two days while these are in trouble: %s, %s', async (...troubles) => {
  await startProgram(troubles);
  answersLast('Firmware');
  const { heard } = updates.cloud;
  const isStorm = () => heard().length >= 500;
  await Promise.race([updates.live(2 * DAY), vi.waitUntil(isStorm)]);
  expect(isStorm()).toBe(false);
});
