/*
 * Connects the page with the desktop process for as long as the app runs. The constructor starts
 * everything: it wraps console.error, listens for keydown and logs the known folders in the
 * background. Link requests come in from callers, while full screen and logging run by themselves;
 * all of it leaves through the IPC wrapper or the logging service.
 */
import { DOCUMENT, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { BrowserWindowEvents } from '@shared/events';
import { fromEvent } from 'rxjs';
import { appBridge } from './channels/app-bridge';
import { IpcWrapperService } from './channels/ipc-wrapper.service';
import { LoggingService } from './logging.service';

const DOUBLE_CLICK_MS = 500;

/** What ties this page to the desktop: its faults go to the log, its links to the browser, some keys to the window. */
@Injectable({ providedIn: 'root' })
export class DesktopBridgeService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly router = inject(Router);
  private opened = { url: '', at: 0 };

  constructor() {
    this.forwardConsoleErrors();
    fromEvent<KeyboardEvent>(inject(DOCUMENT), 'keydown')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.onKey(event));
    // Nobody waits for the paths; a failed lookup ends as a warning and doesn't stop the service
    // from starting.
    this.logPlaces().catch((error) => this.log.warn('desktop-bridge.service', 'logPlaces', error));
  }

  openExternalLink(url: string): void {
    // A double click wants the page once.
    const isRepeated = url === this.opened.url && Date.now() - this.opened.at < DOUBLE_CLICK_MS;
    if (isRepeated) return;
    // Only a forwarded click sets the time, so ignored ones don't prolong the pause: clicks on one
    // link at 0, 300 and 600 ms open it at 0 and 600.
    this.opened = { url, at: Date.now() };
    this.ipc.send(BrowserWindowEvents.OpenExternalLink, url);
  }

  private async logPlaces(): Promise<void> {
    const { platform } = appBridge();
    const { userData, appData, logs, exe } = await platform.getPaths();
    const allUsers = await platform.getEnv('ALLUSERSPROFILE');
    this.log.info('apppath:', userData);
    this.log.info('appdata:', appData);
    this.log.info('logspath:', logs);
    this.log.info('allUsersData:', allUsers ? `${allUsers}/Morva Pallex` : '');
    this.log.info('exepath:', exe);
  }

  private forwardConsoleErrors(): void {
    /* eslint-disable no-console */
    const writeToConsole = console.error.bind(console);
    // The original was bound before this assignment; looking it up inside the wrapper would make
    // it call itself without end.
    console.error = (...values: unknown[]) => {
      this.log.error(values, `page: ${this.router.url}`);
      writeToConsole(...values);
    };
    /* eslint-enable no-console */
  }

  private onKey(event: KeyboardEvent): void {
    if (event.key === 'Escape') void this.leaveFullScreen();
    // Zooming out would leave the window with half-empty pages.
    if (event.key === '-' && event.ctrlKey) event.preventDefault();
  }

  private async leaveFullScreen(): Promise<void> {
    // Asks first, so that Escape in an ordinary window changes nothing.
    if (await this.ipc.invoke(BrowserWindowEvents.WindowIsFullScreen))
      await this.ipc.invoke(BrowserWindowEvents.WindowSetFullScreen, false);
  }
}
