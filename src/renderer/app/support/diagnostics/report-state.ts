import { type DiagnosticsProgress } from '@shared/contract';

export interface Count {
  readonly done: number;
  readonly total: number;
}

export interface WrittenReport {
  readonly step: 'writing';
  readonly path: string;
  readonly isCollecting: boolean;
  readonly isPackingResources: boolean;
  readonly isCancelling: boolean;
  readonly collecting: Count;
  readonly logFiles: Count;
}

export type ReportState =
  | { readonly step: 'idle' }
  /** The user is choosing where to save it. */
  | { readonly step: 'asked' }
  | WrittenReport
  | { readonly step: 'completed'; readonly path: string }
  | { readonly step: 'cancelled' };

const none: Count = { done: 0, total: 0 };

export const startedReport = (path: string): WrittenReport => ({
  step: 'writing',
  path,
  isCollecting: true,
  isPackingResources: false,
  isCancelling: false,
  collecting: none,
  logFiles: none,
});

/** Counts tell how far the work is, not how much was done since the last one. */
export function afterProgress(report: ReportState, [step, count = 0]: DiagnosticsProgress): ReportState {
  if (report.step !== 'writing') return report;
  const { collecting, logFiles } = report;
  switch (step) {
    case 'collecting':
      return { ...report, isCollecting: true };
    case 'packing':
      return { ...report, isCollecting: false };
    case 'packing-resources':
      return { ...report, isPackingResources: true };
    case 'diag-reply-collecting-total':
      return { ...report, collecting: { ...collecting, total: count } };
    case 'diag-reply-collecting-increment':
      return { ...report, collecting: { ...collecting, done: count } };
    case 'diag-reply-log-total':
      return { ...report, logFiles: { ...logFiles, total: count } };
    case 'diag-reply-log-increment':
      return { ...report, logFiles: { ...logFiles, done: count } };
    case 'diag-reply-complete':
      return { step: 'completed', path: report.path };
    case 'diag-reply-cancel':
      return { step: 'cancelled' };
  }
}
