import { type DeviceFirmware } from '@shared/models';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import * as v from 'valibot';
import { cleanUp, isMissing } from '../../helpers/file-helpers';
import { type LoggingService } from '../logging/logging.service';
import { type Identified } from '../devices/same-device';
import { discard } from '../../helpers/work-folder';
import { type RunningProcess, rejoinIndependentProcess } from './independent-process';
import { startOf } from './process-start';

const SOURCE = 'RunningUpdaterService';

/** What an updater works on. */
interface Work {
  readonly device: DeviceFirmware;
  /** What must not restart meanwhile, such as the dongle that the firmware passes. */
  readonly passes?: readonly Identified[];
  /** The file with the firmware, if it is ours to delete. */
  readonly image?: string;
}

const note = v.object({
  pid: v.number(),
  start: v.optional(v.string()),
  output: v.string(),
  image: v.optional(v.string()),
  passes: v.optional(v.array(v.object({ deviceId: v.string(), serialNumber: v.optional(v.string(), '') }))),
  device: v.looseObject({ deviceName: v.string() }),
});

/**
 * Remembers the updater in a file: it outlives this program, and the next start must neither begin a second one on the
 * device nor lose what the first one has on disk.
 */
export class RunningUpdaterService {
  private readonly file: string;
  private work?: Work;
  /** What an earlier run of this program has left; its updater may have ended since. */
  readonly left: (Work & RunningProcess) | undefined;

  constructor(
    { appDataFolder }: { readonly appDataFolder: string },
    private readonly logging: Pick<LoggingService, 'warn'>,
  ) {
    this.file = join(appDataFolder, 'running-update.json');
    this.left = this.read();
  }

  /** Comes before the updater's start. */
  expect(work: Work): void {
    this.work = work;
  }

  async began({ pid, output }: RunningProcess): Promise<void> {
    const { work } = this;
    this.write({ ...work, pid, output }); // at once: the program may end while the system is asked
    const start = await startOf(pid).catch(() => undefined);
    if (this.work === work) this.write({ ...work, pid, output, start });
  }

  /** Resolves once the updater is heard; nothing when it has ended. */
  async rejoin(onLine: (line: string) => void): Promise<{ readonly ended: Promise<unknown> } | undefined> {
    return this.left && rejoinIndependentProcess(this.left, onLine);
  }

  /** Deletes what nobody needs after the updater's end. */
  async clear({ image }: Pick<Work, 'image'>, output?: string): Promise<void> {
    this.work = undefined;
    await cleanUp(this.file); // first, as the next update may write a note of its own soon
    await Promise.all([discard(image), discard(output)]);
  }

  private write(content: object): void {
    try {
      writeFileSync(this.file, JSON.stringify(content));
    } catch (error) {
      this.logging.warn(SOURCE, 'write', 'the next start will not know of the updater', error);
    }
  }

  private read(): (Work & RunningProcess) | undefined {
    try {
      return v.parse(note, JSON.parse(readFileSync(this.file, 'utf8'))) as unknown as Work & RunningProcess;
    } catch (error) {
      if (!isMissing(error)) this.logging.warn(SOURCE, 'read', this.file, error);
      return undefined;
    }
  }
}
