/*
 * Describes the report as a union of steps and works out the next state from each progress
 * message. The functions are pure: they return a new object or the one they were given.
 */
import { type DiagnosticsProgress } from '@shared/contract';

export interface WrittenReport {
  readonly step: 'writing';
  readonly path: string;
  readonly isCollecting: boolean;
  readonly isCancelling: boolean;
  readonly logFiles: { readonly done: number; readonly total: number };
}

/**
 * `path` exists only at the steps that have a file, so code must check `step` before reading it.
 */
export type ReportState =
  | { readonly step: 'idle' }
  /** The user is choosing where to save it. */
  | { readonly step: 'asked' }
  | WrittenReport
  | { readonly step: 'completed' | 'failed'; readonly path: string }
  | { readonly step: 'cancelled' };

export const startedReport = (path: string): WrittenReport => ({
  step: 'writing',
  path,
  isCollecting: true,
  isCancelling: false,
  logFiles: { done: 0, total: 0 },
});

/** Counts tell how far the work is, not how much was done since the last one. */
export function afterProgress(report: ReportState, [step, count = 0]: DiagnosticsProgress): ReportState {
  // Late messages change nothing: a 'diag-reply-complete' after the report was given up as
  // cancelled leaves it cancelled.
  if (report.step !== 'writing') return report;
  const { logFiles, path } = report;
  switch (step) {
    case 'collecting':
      return { ...report, isCollecting: true };
    case 'packing':
      return { ...report, isCollecting: false };
    case 'diag-reply-log-total':
      return { ...report, logFiles: { ...logFiles, total: count } };
    case 'diag-reply-log-increment':
      // Replaces the number instead of adding to it: 5 followed by 7 means 7 files done. The total
      // is kept.
      return { ...report, logFiles: { ...logFiles, done: count } };
    case 'diag-reply-complete':
      return { step: 'completed', path };
    case 'diag-reply-failed':
      return { step: 'failed', path };
    case 'diag-reply-cancel':
      return { step: 'cancelled' };
  }
}
