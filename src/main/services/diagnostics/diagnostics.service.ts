/*
 * Makes one diagnostics report at a time known to the rest of the program and tells the windows
 * how it goes. The collectors run one after the other and add their entries to a shared archive,
 * which writes them in the background; finalizing waits for the rest and moves the file to its
 * place. An error or a cancellation on the way leads to the same clean-up, and the windows then
 * hear which of the two it was.
 */
import { type Clock, systemClock } from '../../helpers/time';
import { type WindowEventsSenderService } from '../windows/window-events-sender.service';
import { type IDeviceProvider } from '../device_providers/device-provider';
import { type DevicesService } from '../devices/devices.service';
import { type HybridSettingsService } from '../hybrid-settings/hybrid-settings.service';
import { type LoggingService } from '../logging/logging.service';
import { type Collector, SOURCE } from './collector';
import { ConnectedDevicesLogCollector } from './connected-devices-log-collector';
import { DeviceReportCollector } from './device-report-collector';
import { DiagnosticsArchive } from './diagnostics-archive';
import { type DiagnosticsFolders, LogFoldersCollector, MorvaPallexLogCollector } from './log-collectors';

type Windows = Pick<
  WindowEventsSenderService,
  | 'SendDiagnosticsStatusCollecting'
  | 'SendDiagnosticsCountLogIncr'
  | 'SendDiagnosticsCountLogTotal'
  | 'SendDiagnosticStatusPacking'
  | 'SendDiagnosticStatusComplete'
  | 'SendDiagnosticStatusCancel'
  | 'SendDiagnosticStatusFailed'
>;

/** Puts all that helps to find a fault into one archive. */
export class DiagnosticsService {
  private readonly collectors: readonly Collector[];
  /**
   * Set only while a report is being made; cancelOperation and stop reach the running report
   * through it.
   */
  private archive?: DiagnosticsArchive;

  constructor(
    private readonly logging: Pick<LoggingService, 'debug' | 'info' | 'warn' | 'error' | 'getLogFiles'>,
    private readonly windows: Windows,
    devices: DevicesService,
    paths: DiagnosticsFolders,
    provider: Pick<IDeviceProvider, 'getProviderReady'>,
    hybridSettings: Pick<HybridSettingsService, 'getIsDeviceTimeSyncValue'>,
    clock: Clock = systemClock,
  ) {
    // The order here is the order of the entries in the zip. The device logs come last, as a
    // single one may take 90 seconds.
    this.collectors = [
      new ConnectedDevicesLogCollector(devices, hybridSettings, logging, clock),
      new MorvaPallexLogCollector(logging),
      new LogFoldersCollector(provider, paths, clock),
      new DeviceReportCollector(devices, paths, clock),
    ];
  }

  get isCollecting(): boolean {
    return this.archive !== undefined;
  }

  /** Never fails: the windows are told how it ended. */
  async generateDiagnosticsReport(fileName: string): Promise<void> {
    this.windows.SendDiagnosticsStatusCollecting();
    const archive = new DiagnosticsArchive(fileName, {
      onProgress: (processed, total) => {
        this.windows.SendDiagnosticsCountLogIncr(processed);
        this.windows.SendDiagnosticsCountLogTotal(total);
      },
      onWarning: (...warning) => this.logging.warn(SOURCE, 'file archiving warning', ...warning),
    });
    // Set before the first await, so that the report can be cancelled from the start.
    this.archive = archive;
    try {
      // Ends as soon as the archive is over, even while a collector still waits for a device. That
      // collector isn't stopped; it finds the archive over when it goes on.
      await archive.during(this.collect(archive));
      this.windows.SendDiagnosticStatusPacking();
      await archive.finalize();
      this.windows.SendDiagnosticStatusComplete();
    } catch (error) {
      if (!archive.isCanceled) this.logging.error(SOURCE, 'file archiving failed', error);
      // A failing clean-up is only logged, so that the windows still get their final message.
      await archive.discard().catch((left) => this.logging.error(SOURCE, 'file archiving failed', left));
      if (archive.isCanceled) this.windows.SendDiagnosticStatusCancel();
      else this.windows.SendDiagnosticStatusFailed();
    } finally {
      this.logging.debug(SOURCE, 'output closed');
      this.archive = undefined;
    }
  }

  cancelOperation(): void {
    if (!this.archive) return;
    this.logging.info('diagnostics.service: Process cancelled by user');
    this.archive.cancel();
  }

  /** For the end of the program: no half an archive stays behind. */
  async stop(): Promise<void> {
    // Cancelling first marks the archive, so the report under way ends as cancelled and not as
    // failed. Discarding then waits until the output is closed and the partial file has been dealt
    // with.
    this.archive?.cancel();
    await this.archive?.discard();
  }

  private async collect(archive: DiagnosticsArchive): Promise<void> {
    for (const collector of this.collectors) {
      // Keeps the next collector from starting work for an archive that takes nothing more.
      if (archive.isOver) return;
      await collector.appendToArchive(archive);
    }
  }
}
