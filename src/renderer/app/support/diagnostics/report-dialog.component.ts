/*
 * Shows the state of the diagnostics report in a modal and hands the user's click back to the
 * service. It keeps no state of its own: title, visibility and button are all derived from the
 * service's signal, so a report that goes on while the dialog is not rendered is shown correctly
 * when it is back. The single button cancels while the report is being written and closes it
 * afterwards, which sets the state to idle and thereby shuts the modal. While the total of log
 * files is still 0, the progress bar takes 1 as its maximum.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { ButtonComponent } from '../../controls/button/button.component';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { DiagnosticsReportService } from './diagnostics-report.service';
import { type ReportState } from './report-state';

/**
 * Typed by the steps of `ReportState`, so a new step does not compile until it has a title. The
 * two empty ones belong to steps at which the modal is closed.
 */
const titles: Record<ReportState['step'], string> = {
  idle: '',
  asked: '',
  writing: 'Diagnostic Report is generating...',
  completed: 'Diagnostic Report Completed!',
  failed: 'Diagnostic Report could not be saved',
  cancelled: 'Diagnostic Report Cancelled!',
};

/** Follows the diagnostics report from the chosen file to its end. */
@Component({
  selector: 'app-report-dialog',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent],
  template: `
    @let report = state();
    <bootstrap-modal size="small" [isOpen]="isOpen()">
      <h2 slot="header">{{ title() }}</h2>
      <div slot="content" aria-live="polite">
        @switch (report.step) {
          @case ('writing') {
            @if (report.isCollecting) {
              <progress aria-label="Collecting"></progress>
              <p>
                Collecting diagnostics info... This might take some time
                <br />
                Please do not disconnect your devices
              </p>
            } @else {
              <progress
                aria-label="Copied"
                [max]="report.logFiles.total || 1"
                [value]="report.logFiles.done"
              ></progress>
              <p>Copying {{ report.logFiles.done }}/{{ report.logFiles.total }} log files</p>
            }
            @if (isCancelling()) {
              <p>Cancelling...</p>
            }
          }
          @case ('completed') {
            <p>
              Report successfully saved:
              <br />
              <span class="selectable">{{ report.path }}</span>
            </p>
          }
          @case ('failed') {
            <p>
              It could not be written to
              <br />
              <span class="selectable">{{ report.path }}</span>
            </p>
            <p>Make sure that the disk has free space, or save it in another folder.</p>
          }
          @case ('cancelled') {
            <p>Report generation was cancelled!</p>
            <p>Report has not been saved</p>
          }
        }
      </div>
      <ng-container slot="footer">
        <!-- One button for all steps: its focus stays. -->
        <button
          data-closes
          [appButton]="report.step === 'writing' ? 'secondary' : 'primary'"
          [busy]="isCancelling()"
          [disabled]="isCancelling()"
          (click)="report.step === 'writing' ? reports.cancel() : reports.close()"
        >
          {{ report.step === 'writing' ? 'Cancel' : 'OK' }}
        </button>
      </ng-container>
    </bootstrap-modal>
  `,
  styles: `
    p {
      overflow-wrap: anywhere;
    }

    p + p {
      margin-top: var(--space-2);
    }
  `,
})
export class ReportDialogComponent {
  /**
   * Protected rather than private because the template calls `cancel()` and `close()` on it.
   */
  protected readonly reports = inject(DiagnosticsReportService);
  protected readonly state = this.reports.state;
  /**
   * Closed while nothing runs and while the user is still choosing a file; the modal opens once a
   * path is known and stays open for the end result.
   */
  protected readonly isOpen = computed(() => !['idle', 'asked'].includes(this.state().step));
  /**
   * Only the 'writing' state carries the flag, so the step is checked first. Once the report
   * leaves that step this turns false, and the button that was disabled for the cancel can be
   * pressed again as OK.
   */
  protected readonly isCancelling = computed(() => {
    const report = this.state();
    return report.step === 'writing' && report.isCancelling;
  });
  protected readonly title = computed(() => titles[this.state().step]);
}
