/*
 * Adds log files to the archive: those that the logging service names, and those found in a fixed
 * table of folders by their file names. The folders are read only once the device SDK is ready or
 * its time is up. Both collectors return when the files are queued, not when they are written.
 */
import { type Clock, within } from '../../helpers/time';
import { type AppConfigurationService } from '../settings/app-configuration.service';
import { type IDeviceProvider } from '../device_providers/device-provider';
import { type LoggingService } from '../logging/logging.service';
import { type Collector } from './collector';
import { type DiagnosticsArchive, type FileSelection } from './diagnostics-archive';

/** A device SDK that hasn't started by then has left its reasons in its logs already. */
const SDK_START_MS = 5_000;

export type DiagnosticsFolders = Pick<
  AppConfigurationService,
  | 'appDataFolder'
  | 'sdkLogPath'
  | 'sdkResourcePath'
  | 'softphoneIntegratorLogsPath'
  | 'commandLineUpdaterLogPath'
  | 'deviceSystemLogOutputFileName'
>;

interface LogFolder extends FileSelection {
  /**
   * Limited to the settings that name a folder to search, so that a new row in the table can't
   * take the app data folder as a whole.
   */
  readonly from: Exclude<keyof DiagnosticsFolders, 'appDataFolder' | 'deviceSystemLogOutputFileName'>;
  /** The folder in the archive. */
  readonly to: string;
}

/** The maker's other programs write their logs into folders of their own. */
const folders: readonly LogFolder[] = [
  { from: 'sdkLogPath', to: 'MorvaSDK', names: /\.(log|txt|bak)$/ },
  { from: 'sdkResourcePath', to: 'Resources', names: /\./, isDeep: true },
  { from: 'softphoneIntegratorLogsPath', to: 'SoftphoneLogs', names: /\.log$/ },
  { from: 'commandLineUpdaterLogPath', to: 'FirmwareUpdater', names: /\.(txt|log)$/, isDeep: true },
];

export class MorvaPallexLogCollector implements Collector {
  constructor(private readonly logging: Pick<LoggingService, 'getLogFiles'>) {}

  async appendToArchive(archive: DiagnosticsArchive): Promise<void> {
    // Not awaited: the archive keeps the order, and a log that can't be read becomes a warning
    // there instead of ending the report.
    for (const file of this.logging.getLogFiles()) void archive.addFileToDirectory(file, 'MorvaPallex');
  }
}

export class LogFoldersCollector implements Collector {
  constructor(
    private readonly provider: Pick<IDeviceProvider, 'getProviderReady'>,
    private readonly paths: DiagnosticsFolders,
    private readonly clock: Clock,
  ) {}

  async appendToArchive(archive: DiagnosticsArchive): Promise<void> {
    // The outcome doesn't matter: the folders are read in either case, 5 seconds later at most.
    await within(SDK_START_MS, this.provider.getProviderReady(), this.clock);
    // What remains of a row after its two folders is the selection that the archive filters by.
    for (const { from, to, ...files } of folders)
      await archive.addFilesToDirectory(this.paths[from], files, to);
  }
}
