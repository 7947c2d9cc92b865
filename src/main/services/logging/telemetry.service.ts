/*
 * Writes exceptions and a few lifecycle lines to one log writer; the first initialize() logs a
 * fresh run id, and later calls return at once.
 */
import { randomUUID } from 'node:crypto';
import { createLogWriter } from './log-writers';

/** The record of all errors, in a file of its own. Nothing is sent anywhere. */
export class TelemetryService {
  private readonly log = createLogWriter('telemetryInstance', 'MorvaPallex.', 'telemetry.log');
  private initialized = false;

  trackException(error: Error): void {
    this.log.error('trackException:', error);
  }

  initialize(): void {
    if (this.initialized) return;
    const runId = randomUUID();
    // Comes before the flag is set, because the method logs its line only while the flag is still
    // false.
    this.subscribeToRendererEvents();
    this.initialized = true;
    this.log.info(`Telemetry is disabled but logging is enable with id: ${runId}`, runId);
  }

  subscribeToRendererEvents(): void {
    if (!this.initialized) this.log.info('Renderer events telemetry logging started');
  }

  flush(): void {
    this.log.info('flush');
  }
}
