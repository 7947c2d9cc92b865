/*
 * Starts the firmware tool as an independent process, turns an update request into its arguments
 * and its output lines into percentages. Asking for the version and updating both go through
 * `run`, which checks that the tool is there, starts it in the application's data folder and waits
 * for its end. An update also reports the started process to the running-updater service, so that
 * a later start of the application can find it. A tool that can't be started is an error, whereas
 * a bad exit code of an update is a result for the caller.
 */
import { enumFirmwareOptionGUIDS, type FirmwareUpdateOption } from '@shared/models';
import { resolve } from 'node:path';
import { environment } from '../../environments/environment';
import { type RunningProcess, startIndependentProcess } from './independent-process';
import { type RunningUpdaterService } from './running-updater.service';
import { type UtilityService } from '../platform/utility.service';

/** What runs a firmware update: the maker's tool, or its double for development. */
export interface FirmwareUpdater {
  isFwuToolInstalledOnSystem(): boolean;
  getFirmwareUpdaterVersion(): Promise<string>;
  /** Resolves the tool's exit code; none when the tool broke off. */
  updateFirmware(
    productId: number,
    imagePath: string,
    serialNumber: string | undefined,
    onProgress: (percent: number) => void,
    options?: readonly FirmwareUpdateOption[],
  ): Promise<number | undefined>;
}

/** How the tool wants to be told of a choice. */
const optionArguments = new Map<enumFirmwareOptionGUIDS, { name: string; base: number }>([
  [enumFirmwareOptionGUIDS.REGION, { name: '-region', base: 10 }],
  [enumFirmwareOptionGUIDS.LANG, { name: '-lang', base: 16 }],
  [enumFirmwareOptionGUIDS.TUNE, { name: '-tuneregion', base: 10 }],
]);

/** Runs the maker's command-line tool. Once it writes to a device, nobody may stop it. */
export class PallexFirmwareUpdaterService implements FirmwareUpdater {
  /**
   * Kept after the first success only, so a failed question is asked again next time.
   */
  private version?: string;

  constructor(
    private readonly utility: Pick<UtilityService, 'fileExists' | 'getExecDirectory'>,
    private readonly running: Pick<RunningUpdaterService, 'began'>,
    private readonly appConfiguration: { readonly appDataFolder: string },
    private readonly tool = environment.firmwareUpdaterPath,
  ) {}

  isFwuToolInstalledOnSystem(): boolean {
    // The empty path is ruled out first, since resolving it would give the folder itself instead
    // of a tool.
    return this.tool !== '' && this.utility.fileExists(this.toolPath);
  }

  async getFirmwareUpdaterVersion(): Promise<string> {
    if (this.version) return this.version;
    const lines: string[] = [];
    const exitCode = await this.run(['-v'], (line) => void lines.push(line));
    // Needs at least one dot: `7.4.2` is found anywhere in the output, a lone `7` is not.
    const version = /\d+(?:\.\d+)+/.exec(lines.join('\n'))?.[0];
    if (exitCode !== 0 || !version)
      throw new Error(`The firmware updater tool tells no version (${exitCode})`);
    return (this.version = version);
  }

  async updateFirmware(
    ...[productId, imagePath, serialNumber, onProgress, options = []]: Parameters<
      FirmwareUpdater['updateFirmware']
    >
  ): Promise<number | undefined> {
    if (!this.utility.fileExists(imagePath))
      throw new Error(`The specified firmware image file '${imagePath}' cannot be found`);
    // The tool takes the product number in hexadecimal without a prefix: 4325 goes out as `10e5`.
    const device = ['-p', productId.toString(16), '-f', imagePath, '-alltargets', '-d', '-l'];
    const serial = serialNumber ? ['-esn', serialNumber] : [];
    // Nobody waits for `began`. It writes its first note before it first pauses, so the updater is
    // on record even if the application ends right after.
    return this.run(
      [...device, ...serial, ...argumentsFor(options)],
      (line) => tellProgress(line, onProgress),
      (tool) => void this.running.began(tool),
    );
  }

  private get toolPath(): string {
    return resolve(this.utility.getExecDirectory(), this.tool);
  }

  private async run(
    args: string[],
    onLine: (line: string) => void,
    onStart: (tool: RunningProcess) => void = () => undefined,
  ): Promise<number | undefined> {
    // Stands outside the `try`, so that a missing tool keeps its own message and isn't reported as
    // an interoperability issue.
    if (!this.isFwuToolInstalledOnSystem()) throw new Error('The firmware updater tool cannot be found');
    try {
      const tool = await startIndependentProcess(
        this.toolPath,
        args,
        this.appConfiguration.appDataFolder,
        onLine,
      );
      onStart(tool);
      // A process that ended without an exit code gives null, which callers get as undefined.
      return (await tool.ended) ?? undefined;
    } catch (error) {
      const text = `The firmware updater tool interoperability issue ('${error}')`;
      throw new Error(text, { cause: error });
    }
  }
}

/** Most lines tell something else. */
export function tellProgress(line: string, onProgress: (percent: number) => void): void {
  // Joins all digits of the line, so `45% updating..` gives 45.
  if (line.includes(' updating..')) onProgress(Number(line.replace(/\D/g, '')));
}

/** In the tool's own order, whatever the order of the choices. */
function argumentsFor(options: readonly FirmwareUpdateOption[]): string[] {
  return [...optionArguments].flatMap(([guid, { name, base }]) => {
    // A choice that is missing or not a whole number becomes no argument at all, rather than `NaN`
    // on the command line.
    const value = Number(options.find((option) => option.guid === guid)?.value ?? NaN);
    return Number.isInteger(value) ? [name, value.toString(base)] : [];
  });
}
