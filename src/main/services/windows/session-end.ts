import { app, type Event, powerMonitor } from 'electron';

/**
 * A log-off or shutdown gives the program a few seconds and asks for no quit, so the quit begins as soon as the system
 * tells. While a device's firmware is written the system is asked to wait: the device might never start again.
 */
export function followSessionEnd(isUpdating: () => boolean): void {
  const end = (event?: Event) => {
    if (isUpdating()) event?.preventDefault();
    else app.quit();
  };
  app.on('browser-window-created', (_event, window) => window.on('query-session-end', end)); // Windows
  // macOS and Linux wait for the end of the program, but only for one that holds them back.
  powerMonitor.on('shutdown', (event?: Event) => {
    event?.preventDefault();
    end();
  });
}
