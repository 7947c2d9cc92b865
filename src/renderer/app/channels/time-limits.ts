import { type AnsweredChannel } from '@shared/contract';
import { DiagnosticsEvents } from '@shared/events';

const SECOND = 1000;

export const USUAL_LIMIT_MS = 30 * SECOND;

/** Questions whose answer may take longer. A user who is being asked may think as long as they like. */
export const timeLimits: Partial<Record<AnsweredChannel, number>> = {
  [DiagnosticsEvents.CreateDiagnosticsReport]: Infinity,
};
