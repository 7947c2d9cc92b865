import { createLogWriter, type LogWriter, processLog } from './log-writers';

export type AnalyticsEventsLogger = LogWriter & {
  logSuccessfulEvents(events: readonly unknown[]): void;
  logFailedEvents(events: readonly unknown[]): void;
};

export class LoggerFactory {
  /** The log of the service process, each line labelled with the name. */
  createLogger(name: string) {
    return processLog.scope(name);
  }

  /** A log of its own for every analytics event that was posted or failed to be. */
  createAnalyticsEventsLogger(): AnalyticsEventsLogger {
    const log = createLogWriter('analytics', 'MorvaPallex.Analytics.');
    const writeEach = (label: string) => {
      const scope = log.scope(label);
      return (events: readonly unknown[]) => events.forEach((event) => scope.debug(event));
    };
    return Object.assign(log, {
      logSuccessfulEvents: writeEach('success'),
      logFailedEvents: writeEach('failed'),
    });
  }
}
