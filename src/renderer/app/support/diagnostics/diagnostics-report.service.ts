import { Injectable, inject, signal } from '@angular/core';
import { DiagnosticsEvents } from '@shared/events';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { LoggingService } from '../../window/logging.service';
import { type ReportState, afterProgress, startedReport } from './report-state';

const CANCEL_LIMIT_MS = 10_000;

const cancelledWithoutAnswer = (report: ReportState): ReportState =>
  report.step === 'writing' && report.isCancelling ? { step: 'cancelled' } : report;

/** The one diagnostics report that can be made at a time. It goes on when the user leaves the page. */
@Injectable({ providedIn: 'root' })
export class DiagnosticsReportService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly report = signal<ReportState>({ step: 'idle' });
  readonly state = this.report.asReadonly();

  /** Settles when the user has chosen a file, or none. */
  private asked: Promise<void> = Promise.resolve();

  constructor() {
    this.ipc.on(DiagnosticsEvents.CreateDiagnosticsReportUpdate, (...progress) => {
      // The answer to the question and the first progress are on their way at the same time.
      void this.asked.then(() => this.report.update((report) => afterProgress(report, progress)));
    });
  }

  create(): void {
    if (this.report().step !== 'idle') return;
    this.report.set({ step: 'asked' });
    this.asked = this.ipc.ask(DiagnosticsEvents.CreateDiagnosticsReport).then(
      ([path]) => this.report.set(path ? startedReport(path) : { step: 'idle' }),
      (error) => {
        this.log.error('diagnostics-report.service', 'No report was started', error);
        this.report.set({ step: 'idle' });
      },
    );
  }

  cancel(): void {
    this.report.update((report) => (report.step === 'writing' ? { ...report, isCancelling: true } : report));
    this.ipc.send(DiagnosticsEvents.CreateDiagnosticsReportCancel);
    // Whatever holds the report up doesn't hold the user up.
    setTimeout(() => this.report.update(cancelledWithoutAnswer), CANCEL_LIMIT_MS);
  }

  /** The user has read how it ended. */
  close(): void {
    this.report.set({ step: 'idle' });
  }
}
