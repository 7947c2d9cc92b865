/*
 * Drives the report service and its dialog together through a fake bridge, from the choice of a
 * file to each way a report can end. The tests push progress as the main process would, then read
 * the dialog's text and the service's state. Most wait in real time through `settle`; the one
 * about the cancel limit uses fake timers instead.
 */
import { TestBed } from '@angular/core/testing';
import { type DiagnosticsProgress } from '@shared/contract';
import { DiagnosticsEvents } from '@shared/events';
import { installBridge } from '../../../testing/fake-bridge';
import { DiagnosticsReportService } from './diagnostics-report.service';
import { ReportDialogComponent } from './report-dialog.component';

const { CreateDiagnosticsReport, CreateDiagnosticsReportCancel, CreateDiagnosticsReportUpdate } =
  DiagnosticsEvents;

describe('The diagnostics report', () => {
  // `path` is the answer to the question where to save; an empty one means that no file was
  // chosen.
  function start(path: string) {
    const bridge = installBridge({ [CreateDiagnosticsReport]: () => [path] });
    const reports = TestBed.inject(DiagnosticsReportService);
    const dialog = TestBed.createComponent(ReportDialogComponent);
    // The short real timeout lets the pending promises of the answer and the progress run before
    // the dialog is awaited. Under fake timers it would not end by itself.
    const settle = async () => {
      await new Promise((resolve) => setTimeout(resolve, 5));
      await dialog.whenStable();
    };
    // Gives an empty string when no dialog is in the document, which is how a closed one is
    // recognised. Runs of white space become one space, so that the patterns can span several
    // lines of the template.
    const text = () => document.querySelector('[role=dialog]')?.textContent?.replace(/\s+/g, ' ') ?? '';
    const button = () => document.querySelector<HTMLButtonElement>('[role=dialog] button')!;
    const tell = async (...progress: DiagnosticsProgress) => {
      bridge.push(CreateDiagnosticsReportUpdate, ...progress);
      await settle();
    };
    return { bridge, reports, settle, text, button, tell };
  }

  it('is followed to the saved file, one at a time', async () => {
    const { bridge, reports, settle, text, button, tell } = start('/home/report.zip');
    reports.create();
    // Finds the step at 'asked' and does nothing, which the count of one request at the end
    // confirms.
    reports.create();
    await tell('collecting'); // overtakes the answer that names the file
    expect(text()).toContain('Please do not disconnect your devices');
    expect(button().textContent).toContain('Cancel');

    await tell('packing');
    // The count of copied files comes before the total here: 5 and then 12 must still read 5/12,
    // so neither may reset the other.
    await tell('diag-reply-log-increment', 5);
    await tell('diag-reply-log-total', 12);
    expect(text()).toContain('Copying 5/12 log files');

    await tell('diag-reply-complete');
    expect(text()).toMatch(/Completed!.*\/home\/report\.zip/);
    button().click();
    await settle();
    expect(reports.state().step).toBe('idle');
    expect(bridge.sentOn(CreateDiagnosticsReport)).toHaveLength(1);
  });

  it('tells a user whose report could not be written, who would take it for cancelled otherwise', async () => {
    const { reports, settle, text, tell } = start('/full/report.zip');
    reports.create();
    await settle();
    await tell('diag-reply-failed');
    expect(text()).toMatch(/could not be saved.*\/full\/report\.zip/);
    expect(text()).not.toMatch(/cancelled/i);
  });

  it('can be cancelled while it is still collecting', async () => {
    const { bridge, reports, settle, text, button, tell } = start('/home/report.zip');
    reports.create();
    await settle();

    button().click();
    await settle();
    // Sending the cancel doesn't end the report; the dialog stays open, with its button disabled,
    // until the answer below.
    expect([text().includes('Cancelling...'), button().disabled]).toEqual([true, true]);
    expect(bridge.sentOn(CreateDiagnosticsReportCancel)).toHaveLength(1);

    await tell('diag-reply-cancel');
    expect(text()).toContain('Report has not been saved');
  });

  it('lets the user go when nothing answers a cancel', async () => {
    // Has to come before `cancel()`, whose timeout would otherwise be a real one of ten seconds.
    vi.useFakeTimers();
    const { reports } = start('/home/report.zip');
    reports.create();
    // Lets the answer with the path arrive, so that the report is at 'writing' and there is
    // something to cancel.
    await vi.advanceTimersByTimeAsync(0);
    reports.cancel();
    // 9,999 ms is one short of the limit, so the report still waits; the next millisecond reaches
    // 10,000 and ends it.
    await vi.advanceTimersByTimeAsync(9_999);
    expect(reports.state().step).toBe('writing');
    await vi.advanceTimersByTimeAsync(1);
    expect(reports.state().step).toBe('cancelled');
    vi.useRealTimers();
  });

  it('needs a file', async () => {
    const { reports, settle, text } = start('');
    reports.create();
    await settle();
    expect([reports.state().step, text()]).toEqual(['idle', '']);
  });
});
