import { app } from 'electron';
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { isMissing, remove } from '../../helpers/file-helpers';
import { createLogWriter, processLog } from './log-writers';
import { type TelemetryService } from './telemetry.service';
import { type UtilityService } from '../platform/utility.service';

type PageLevel = 'error' | 'warn' | 'info' | 'verbose' | 'debug';

/** Logs of versions that could write a proxy password into them. */
const oldLogNames = ['log.log', 'log.old.log'];

/**
 * The log of the service process. A line is a list of values: the source, the operation, a text, then whatever
 * helps to understand it.
 */
export class LoggingService {
  private readonly pageLog = createLogWriter('renderInstance', 'MorvaPallex.', 'renderer.log');

  constructor(
    private readonly utility: Pick<UtilityService, 'getDirectoryFiles'>,
    private readonly telemetry: Pick<TelemetryService, 'trackException'>,
  ) {}

  error(...values: unknown[]): void {
    processLog.error(...values);
    this.telemetry.trackException(errorOf(values));
  }

  /** For failures that are expected now and then, such as a failed post of analytics. */
  analyticsError(...values: unknown[]): void {
    processLog.error(...values);
  }

  warn(...values: unknown[]): void {
    processLog.warn(...values);
  }

  info(...values: unknown[]): void {
    processLog.info(...values);
  }

  log(...values: unknown[]): void {
    processLog.log(...values);
  }

  verbose(...values: unknown[]): void {
    processLog.verbose(...values);
  }

  debug(...values: unknown[]): void {
    processLog.debug(...values);
  }

  silly(...values: unknown[]): void {
    processLog.silly(...values);
  }

  getLogFiles(): string[] {
    return this.utility.getDirectoryFiles(app.getPath('logs'), '.log');
  }

  /** A page sends its line as one list of values, the window bridge as several values. */
  page(level: PageLevel, line: readonly unknown[]): void {
    this.pageLog[level](...line.flat());
  }

  /** Deletes what older versions logged; false when something may still be there. */
  async clearOldLogs(): Promise<boolean> {
    let done = true;
    const onFailure = (path: string) => (error: unknown) => {
      done = false;
      this.warn('logging-service', 'clearOldLogs()', `could not delete ${path}, error ${error}`);
    };
    const folders = Object.entries({ logs: app.getPath('logs'), userData: app.getPath('userData') });
    const searches = oldLogNames.flatMap((name) =>
      folders.map(([folder, path]) => {
        this.debug('logging-service', 'clearOldLogs()', `looking for '${name}' in '${folder}' fodler`);
        return findFiles(path, name, onFailure);
      }),
    );
    const found = await Promise.all(searches);
    const files = [...new Set(found.flat())]; // one folder may lie in the other
    if (files.length > 0)
      this.info('logging-service', 'clearOldLogs()', `deleting ${files.length} old log files`);
    await Promise.all(files.map((file) => remove(file).catch(onFailure(file))));
    return done;
  }
}

type OnFailure = (path: string) => (error: unknown) => void;

async function findFiles(folder: string, ending: string, onFailure: OnFailure): Promise<string[]> {
  const entries = await readdir(folder, { withFileTypes: true }).catch((error: unknown) => {
    if (!isMissing(error)) onFailure(folder)(error);
    return [];
  });
  const found = entries.map(async (entry) => {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) return findFiles(path, ending, onFailure);
    return entry.isFile() && entry.name.endsWith(ending) ? [path] : [];
  });
  return (await Promise.all(found)).flat();
}

function errorOf(values: unknown[]): Error {
  const error = values.find((value) => value instanceof Error);
  return error ?? new Error(JSON.stringify(values.join()));
}
