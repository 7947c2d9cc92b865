import { DOCUMENT, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { BrowserWindowEvents, EventsDescriptor, RendererEvents } from '@shared/events';
import { type MorvaAppSetting, OS, type PlatformPaths, appSettingKeys } from '@shared/models';
import { type Observable, ReplaySubject, fromEvent } from 'rxjs';
import { appBridge } from './channels/app-bridge';
import { IpcWrapperService } from './channels/ipc-wrapper.service';
import { LoggingService } from './logging.service';

export type OnlineStatus = 'online' | 'offline' | 'server-error' | 'invalid-package';

const pageOfContext = {
  [EventsDescriptor.ShowPairingPage]: '/pairing',
  [EventsDescriptor.ShowHelpPage]: '/help',
  [EventsDescriptor.ShowFeedbackPage]: '/feedback',
  [EventsDescriptor.ShowSettingsPage]: '/settings',
} as const;

const platforms: Record<string, { os: OS; osPlatform: string }> = {
  win32: { os: OS.Windows, osPlatform: 'Windows' },
  darwin: { os: OS.Mac, osPlatform: 'Mac' },
};

/** This window's view of the computer: platform and paths, the state of the connection, page contexts and keys. */
@Injectable({ providedIn: 'root' })
export class DesktopBridgeService {
  os = OS.Unknown;
  osPlatform?: string;
  paths?: PlatformPaths;
  pathSeparator = '/';

  private dashboardMode = false;
  private readonly status$ = new ReplaySubject<OnlineStatus>(1);
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly router = inject(Router);

  constructor() {
    // The listeners stand before the first question is asked, so that nothing that arrives meanwhile is missed.
    this.followPageContexts();
    this.ipc.on(EventsDescriptor.OnlineStatus, (isValidPackage, isOnline, isConfigServerError = false) =>
      this.status$.next(onlineStatus(isValidPackage, isOnline, isConfigServerError)),
    );
    this.forwardConsoleErrors();
    fromEvent<KeyboardEvent>(inject(DOCUMENT), 'keydown')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.onKey(event));
    void this.initializeAsync();
  }

  async initializeAsync(): Promise<void> {
    const { platform } = appBridge();
    const ask = <T>(question: Promise<T>) =>
      question.catch((error) => {
        this.log.warn('desktop-bridge.service', 'initializeAsync', error);
        return undefined;
      });
    const [paths, separator, info, allUsers] = await Promise.all([
      ask(platform.getPaths()),
      ask(platform.getPathSeparator()),
      ask(platform.getInfo()),
      ask(platform.getEnv('ALLUSERSPROFILE')),
    ]);
    this.paths = paths;
    this.pathSeparator = separator ?? this.pathSeparator;
    Object.assign(this, platforms[info?.platform ?? '']);
    this.log.info('apppath:', paths?.userData);
    this.log.info('appdata:', paths?.appData);
    this.log.info('logspath:', paths?.logs);
    this.log.info('allUsersData:', allUsers ? `${allUsers}/Morva Pallex` : '');
    this.log.info('exepath:', paths?.exe);
  }

  /** The last state at once, then every message about it. Only the main window is told. */
  get onlineStatus(): Observable<OnlineStatus> {
    return this.status$;
  }

  get isDesktopApp(): boolean {
    return !!appBridge();
  }

  setDashboardMode(): void {
    this.dashboardMode = true;
  }

  isDashboardMode(): boolean {
    return this.dashboardMode;
  }

  getDownloadLocation(): string {
    return this.paths ? `${this.paths.userData}${this.pathSeparator}` : '';
  }

  /** Where the device SDK keeps the pictures of devices. */
  getSdkResourcePath(): string {
    return this.paths ? `${this.paths.appData}/MorvaSDK/Resources` : '';
  }

  getPackageId(): Promise<string> {
    return this.ipc.invoke(EventsDescriptor.GetPackageId);
  }

  getOndrixUrl(): Promise<string> {
    return this.ipc.invoke(EventsDescriptor.GetOndrixUrl);
  }

  async getLegacyOndrixConfigPath(): Promise<string> {
    const url = await this.getOndrixUrl();
    return `${url}/api/ondrix/network/${await this.getPackageId()}`;
  }

  getIsOndrixManaged(): Promise<boolean> {
    return this.ipc.invoke(EventsDescriptor.GetIsOndrixManaged);
  }

  getIsOSWindows10OrEarlier(): Promise<boolean> {
    return this.ipc.invoke(EventsDescriptor.GetIsWindows10OrEarlier);
  }

  openExternalLink(url: string): void {
    this.ipc.send(BrowserWindowEvents.OpenExternalLink, url);
  }

  requestAppSettingsFromStore(): void {
    this.ipc.send(RendererEvents.GetAppSettingsFromStore);
  }

  async getCanPostponeFromSettings(): Promise<boolean> {
    const postpone = await this.getAppSetting(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_POSTPONE);
    return (postpone?.value as boolean | undefined) ?? true;
  }

  /** Switched off by the organisation, not just not switched on. */
  async isUpdateFromFileForbidden(): Promise<boolean> {
    const fromFile = await this.getAppSetting(appSettingKeys.KEY_FIRMWARE_FROM_FILE);
    return fromFile?.locked === true && !fromFile.value;
  }

  private async getAppSetting(name: appSettingKeys): Promise<MorvaAppSetting | undefined> {
    const [settings] = await this.ipc.ask(RendererEvents.GetAppSettingsFromStore);
    return settings.find(({ key }) => key === name);
  }

  private followPageContexts(): void {
    for (const [context, page] of Object.entries(pageOfContext))
      this.ipc.on(context as keyof typeof pageOfContext, () => void this.router.navigateByUrl(page));
  }

  private forwardConsoleErrors(): void {
    /* eslint-disable no-console */
    const writeToConsole = console.error.bind(console);
    console.error = (...values: unknown[]) => {
      this.log.error(values, `isDashboardMode: ${this.dashboardMode}`);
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
    if (await this.ipc.invoke(BrowserWindowEvents.WindowIsFullScreen))
      await this.ipc.invoke(BrowserWindowEvents.WindowSetFullScreen, false);
  }
}

function onlineStatus(
  isValidPackage: boolean,
  isOnline: boolean,
  isConfigServerError: boolean,
): OnlineStatus {
  if (!isValidPackage) return 'invalid-package';
  if (isConfigServerError) return 'server-error';
  return isOnline ? 'online' : 'offline';
}
