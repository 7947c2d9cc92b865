/*
 * Lets the logging write real files into a temporary folder and reads them back. The tests share
 * one folder and one service, and the logs are not emptied in between, so their order counts: the
 * last test looks for the page log that the one before it has written.
 */
import { app } from 'electron';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { initLogger, processLog } from './log-writers';
import { TelemetryService } from './telemetry.service';
import { UtilityService } from '../platform/utility.service';
import { LoggerFactory } from './logger-factory';
import { LoggingService } from './logging.service';

let userData: string;
let logging: LoggingService;
const log = (name: string) => readFileSync(join(userData, 'logs', name), 'utf8');

beforeAll(() => {
  userData = mkdtempSync(join(tmpdir(), 'logs-'));
  app.setPath('userData', userData);
  logging = new LoggingService(new UtilityService(), new TelemetryService()); // before the folder is known
  initLogger();
  // Has to follow initLogger, which sets the level of the console itself.
  processLog.transports.console.level = false;
});
afterAll(() => {
  rmSync(userData, { recursive: true, force: true });
});

it('writes each kind of line to its own file', () => {
  logging.info('source', 'operation', 'a text', { port: 7 });
  // This level lies below debug, the lowest that the main log takes.
  logging.silly('too much');
  logging.error('AnalyticsService', 'post');
  // With two errors in one call, only the first is to reach the telemetry log.
  logging.error('source', new TypeError('first'), new Error('second'));
  // Expected in the main log but not in the telemetry log, unlike the errors above.
  logging.analyticsError('post failed');
  const analytics = new LoggerFactory().createAnalyticsEventsLogger();
  analytics.logSuccessfulEvents([{ id: 1 }, { id: 2 }]);
  analytics.logFailedEvents([{ id: 3 }]);

  const main = log('MorvaPallex.main.log');
  expect(main).toContain('[info]  source operation a text { port: 7 }');
  expect(main).toContain('post failed');
  expect(main).not.toContain('too much');
  const telemetry = log('MorvaPallex.telemetry.log');
  expect(telemetry).toContain('trackException: Error: "AnalyticsService,post"');
  expect(telemetry).toContain('trackException: TypeError: first');
  expect(telemetry).not.toMatch(/second|post failed/);
  // One line for each event in the order of writing: two posted, then one failed.
  expect(log('MorvaPallex.Analytics.main.log').match(/\((success|failed)\)/g)).toEqual([
    '(success)',
    '(success)',
    '(failed)',
  ]);
});

it('writes the lines of the pages whole to a log of their own', () => {
  logging.page('error', ['bridge', 'validateChannel', 'blocked']);
  // A list within the list is written like separate arguments, without brackets.
  logging.page('debug', [['DevicesService', 'attached', { id: 7 }]]);
  // Compares the whole file, so it also shows that the test before wrote nothing to the page log.
  expect(log('MorvaPallex.renderer.log').trim().split('\n')).toEqual([
    expect.stringContaining('[error] bridge validateChannel blocked'),
    expect.stringContaining('[debug] DevicesService attached { id: 7 }'),
  ]);
  expect(log('MorvaPallex.telemetry.log')).not.toContain('blocked');
});

it('deletes the logs of older versions wherever they lie, and tells when one stays', async () => {
  // One file lies beside the log folder and one inside it, so both places have to be searched.
  const old = [join(userData, 'Partitions', 'log.log'), join(userData, 'logs', 'devicelog.old.log')];
  mkdirSync(join(userData, 'Partitions'));
  for (const file of old) writeFileSync(file, 'proxy password');
  expect(await logging.clearOldLogs()).toBe(true);
  expect(old.map(existsSync)).toEqual([false, false]);
  expect(logging.getLogFiles()).toContain(join(userData, 'logs', 'MorvaPallex.renderer.log'));

  writeFileSync(old[0], 'proxy password');
  // A path that names a file instead of a folder means that there is nothing to delete, which
  // counts as success.
  vi.spyOn(app, 'getPath').mockReturnValueOnce(join(userData, 'logs', 'MorvaPallex.main.log')); // no folder to read
  expect(await logging.clearOldLogs()).toBe(true);

  // Common file systems allow names of up to 255 bytes, so 300 letters make the reading itself
  // fail. Unlike a missing folder, that has to be reported as false.
  vi.spyOn(app, 'getPath').mockReturnValueOnce(join(userData, 'x'.repeat(300)));
  expect(await logging.clearOldLogs()).toBe(false);
});
