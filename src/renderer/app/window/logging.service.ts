import { Injectable, inject } from '@angular/core';
import { LoggingEvents } from '@shared/events';
import { IpcWrapperService } from './channels/ipc-wrapper.service';

/** Pages write no files: their log lines go to the service process, which keeps the log. */
@Injectable({ providedIn: 'root' })
export class LoggingService {
  private readonly ipc = inject(IpcWrapperService);

  readonly debug = this.writer(LoggingEvents.LogDebug);
  readonly verbose = this.writer(LoggingEvents.LogVerbose);
  readonly info = this.writer(LoggingEvents.LogInfo);
  readonly warn = this.writer(LoggingEvents.LogWarn);
  readonly error = this.writer(LoggingEvents.LogError);

  private writer(channel: LoggingEvents) {
    return (...message: unknown[]): void => {
      try {
        this.ipc.send(channel, message.map(sendable));
      } catch {
        // A lost log line is no reason to fail what was being logged.
      }
    };
  }
}

/** Only plain data travels between processes; errors arrive as their text, anything else as its description. */
function sendable(value: unknown): unknown {
  if (value instanceof Error) return value.stack ?? `${value.name}: ${value.message}`;
  try {
    return structuredClone(value);
  } catch {
    return String(value);
  }
}
