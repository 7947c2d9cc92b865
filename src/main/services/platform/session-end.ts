import { app, type Event, powerMonitor } from 'electron';

/** What a log-off or shutdown has to wait for. */
export interface SessionEndHolds {
  /** A device's firmware is being written: it might never start again. */
  isUpdating(): boolean;
  /** Something would be harmed by a sudden end. */
  hasToPutAway(): boolean;
}

/**
 * A log-off or shutdown asks for no quit, so the quit begins as soon as the system tells. A system that is asked to wait
 * goes on by itself once the program has ended.
 */
export function followSessionEnd({ isUpdating, hasToPutAway }: SessionEndHolds): void {
  const quit = () => {
    if (!isUpdating()) app.quit();
  };
  app.on('browser-window-created', (_event, window) =>
    window.on('query-session-end', (event) => {
      // Windows ends the program at once, or else names it to the user as the one that is in the way.
      if (isUpdating() || hasToPutAway()) event.preventDefault();
      quit();
    }),
  );
  // macOS and Linux wait for the end of the program, but only for one that holds them back.
  powerMonitor.on('shutdown', (event?: Event) => {
    event?.preventDefault();
    quit();
  });
}
