import { type enumWLANProtocol, storageKeys, timing } from '@shared/models';
import { app, net } from 'electron';
import { firstValueFrom, map, merge, Observable, ReplaySubject, skip, Subject } from 'rxjs';
import * as v from 'valibot';
import { environment } from '../../environments/environment';
import { baseOf } from './addresses';
import { checked } from './checked';
import { type Clock, systemClock } from '../../helpers/time';
import { getSystemInfoStart, type MorvaSystemInfo } from '../analytics/system-info';
import { type AppConfigurationService } from '../settings/app-configuration.service';
import { type AppSettingsService } from '../settings/app-settings.service';
import { type ClientToken, type HttpService, NetworkError, type PackageToken } from './http.service';
import { type LoggingService } from '../logging/logging.service';
import { type StorageService } from '../settings/storage.service';
import { ClientTokens } from './client-tokens';
import {
  configurationOf,
  managedSettingsOf,
  type MorvaConfiguration,
  noConfiguration,
  type PackageDescription,
  readPackage,
} from './package-description';

const SOURCE = 'PackageConfigurationService';

/** While no package comes, it is asked for at least this often: the network may be back, or the token mended. */
const LONGEST_PAUSE_MS = 3 * 60_000;
/** A service in trouble has thousands of other computers to answer, too. */
const LONGEST_PAUSE_IN_TROUBLE_MS = 15 * 60_000;

const clientTokenAnswer = v.object({ clientToken: v.pipe(v.string(), v.nonEmpty()) });

/** Gets what an IT department, or the maker for everyone else, prescribes for this installation. */
export class PackageConfigurationService {
  /** Nothing before a download has ended for good. */
  readonly isPackageTokenValid = new ReplaySubject<boolean>(1);
  readonly isConfigServerError = new ReplaySubject<boolean>(1);
  readonly applicationAnalyticsEventReady = new Subject<MorvaSystemInfo>();
  /** A new configuration is in force. It may come long after the start, when devices have attached without it. */
  readonly configurationApplied$ = new Subject<void>();

  private configuration = noConfiguration;
  private initialization?: Promise<void>;
  private tokenRequest?: Promise<void>;
  private isRetrying = false;
  private successes = 0;
  private readonly clientTokens: ClientTokens;

  constructor(
    private readonly appConfiguration: Pick<
      AppConfigurationService,
      'initialize' | 'managedByOndrix' | 'ondrixUrl' | 'packageToken' | 'operatingSystem'
    >,
    private readonly appSettings: Pick<
      AppSettingsService,
      'setManagedAppSettings' | 'cleanLocksManagedSettings'
    >,
    private readonly http: Pick<HttpService, 'getOndrix'>,
    private readonly logging: Pick<LoggingService, 'info' | 'warn' | 'error'>,
    private readonly storage: Pick<StorageService, 'getItem' | 'keepItems' | 'getSecret' | 'setSecret'>,
    private readonly windows: { updateTitle(): void },
    private readonly power: { readonly computerWakeUp$: Observable<boolean> },
    private readonly clock: Clock = systemClock,
  ) {
    this.clientTokens = new ClientTokens(
      storage,
      () => this.packageToken,
      () => this.fetchClientToken(),
    );
  }

  get morvaConfiguration(): MorvaConfiguration {
    return this.configuration;
  }

  get clientToken(): ClientToken {
    return this.clientTokens.current;
  }

  get packageToken(): PackageToken {
    return { packageTokenValue: this.appConfiguration.packageToken ?? '' };
  }

  /** The address of the service that manages this installation. */
  get managementUrl(): string {
    const { managedByOndrix, ondrixUrl } = this.appConfiguration;
    return baseOf(managedByOndrix ? (ondrixUrl ?? '') : environment.defaultOndrixUrl);
  }

  /** Without its deployment file nothing of it holds any more, and the next package may be long in coming. */
  forgetFormerOrganisation(): void {
    const { managedByOndrix } = this.appConfiguration;
    if (managedByOndrix || !this.storage.getItem(storageKeys.KEY_ONDRIX_PACKAGE)) return;
    this.storage.keepItems([[storageKeys.KEY_ONDRIX_PACKAGE, '']]);
    this.appSettings.cleanLocksManagedSettings();
  }

  /** Every call gets the outcome of the first. */
  initialize(): Promise<void> {
    return (this.initialization ??= this.start());
  }

  /** Fails with the download, which goes on being tried in the background. */
  async updateMorvaConfiguration(): Promise<void> {
    try {
      await this.download();
    } catch (error) {
      this.logging.warn(SOURCE, 'updateMorvaConfiguration', 'the package could not be downloaded', error);
      if (!this.isRetrying) void this.tryAgain(error);
      throw error;
    }
  }

  getUnsecuredNetworkProtocols(): enumWLANProtocol[] {
    return this.configuration.unsecuredNetworkProtocols;
  }

  /** For whoever has been refused with the present token, or has none. One request serves all who ask meanwhile. */
  requestNewClientToken(): Promise<void> {
    return (this.tokenRequest ??= this.getClientToken());
  }

  buildSystemStartEvent(): void {
    const record = getSystemInfoStart(app.getVersion(), this.configuration.sendUserAndPCToAnalytics);
    this.logging.info(SOURCE, 'system-info', record);
    this.applicationAnalyticsEventReady.next(record);
  }

  private async start(): Promise<void> {
    this.appConfiguration.initialize();
    try {
      await this.updateMorvaConfiguration();
      await this.clientTokens.load();
    } finally {
      this.buildSystemStartEvent();
    }
  }

  private async download(): Promise<void> {
    const name = this.appConfiguration.managedByOndrix ? 'config' : 'default';
    const answer = await this.http.getOndrix(`${this.managementUrl}/api/packages/${name}`, this.packageToken);
    const description = readPackage(answer);
    if (description.lastModified !== this.configuration.lastModified) this.apply(description);
    this.successes++;
    this.isPackageTokenValid.next(true);
    this.isConfigServerError.next(false);
  }

  private apply(description: PackageDescription): void {
    const { managedByOndrix, operatingSystem } = this.appConfiguration;
    if (description.passedOver.length)
      this.logging.warn(SOURCE, 'apply', 'these entries make no sense', description.passedOver);
    const { name, lastModified } = description;
    this.logging.info(SOURCE, 'apply', `from now on this is the package "${name}" of ${lastModified}`);
    const settings = managedSettingsOf(description, operatingSystem);
    this.appSettings.setManagedAppSettings(settings);
    this.storage.keepItems([
      [storageKeys.KEY_ONDRIX_PACKAGE, managedByOndrix ? description.name : ''],
      ...settings.map((setting) => [setting.key, setting] as const),
    ]);
    this.configuration = configurationOf(description);
    this.windows.updateTitle();
    this.appSettings.cleanLocksManagedSettings();
    this.configurationApplied$.next();
  }

  /** Goes on until a package has come. The windows are told what is wrong once it is certain that it lasts. */
  private async tryAgain(firstFailure: unknown): Promise<void> {
    this.isRetrying = true;
    const { successes } = this;
    const end = this.clock.now() + timing.CONFIG_DOWNLOAD_MAX_DURATION_MS;
    let failures = [firstFailure];
    let pause: number = timing.CONFIG_DOWNLOAD_RETRY_DELAY_MS;
    for (;;) {
      const hasSlept = await this.rest(pause);
      if (this.successes === successes) await this.download().catch((error) => failures.push(error));
      if (this.successes !== successes) break;
      if (failures.length <= timing.CONFIG_DOWNLOAD_MAX_RETRIES && this.clock.now() < end) continue;
      this.tellTrouble(failures);
      const isInTrouble = net.isOnline() && failures.some(mayPass);
      const longest = isInTrouble ? LONGEST_PAUSE_IN_TROUBLE_MS : LONGEST_PAUSE_MS;
      failures = failures.slice(-timing.CONFIG_DOWNLOAD_MAX_RETRIES);
      // After a sleep the network takes a moment to come back.
      pause = hasSlept ? timing.CONFIG_DOWNLOAD_RETRY_DELAY_MS : Math.min(2 * pause, longest);
    }
    this.isRetrying = false;
  }

  /** Ends early when the computer wakes, and answers whether it has. */
  private rest(milliseconds: number): Promise<boolean> {
    const timeIsOver$ = new Observable<boolean>((waiting) =>
      this.clock.after(milliseconds, () => waiting.next(false)),
    );
    const wakes$ = this.power.computerWakeUp$.pipe(
      skip(1), // it repeats the last time
      map(() => true),
    );
    return firstValueFrom(merge(timeIsOver$, wakes$));
  }

  private tellTrouble(failures: readonly unknown[]): void {
    this.logging.warn(SOURCE, 'tryAgain', 'the package could not be downloaded', failures.at(-1));
    if (failures.some(mayPass)) this.isConfigServerError.next(true);
    else this.isPackageTokenValid.next(false);
  }

  private async getClientToken(): Promise<void> {
    try {
      if (this.clientToken.clientTokenValue) await this.clientTokens.renew();
      else await this.clientTokens.load();
    } catch (error) {
      this.logging.error(SOURCE, 'requestNewClientToken', 'no client token could be fetched', error);
    } finally {
      this.tokenRequest = undefined;
    }
  }

  private async fetchClientToken(): Promise<string> {
    const answer = await this.http.getOndrix(`${this.managementUrl}/api/clients/token`, this.packageToken);
    return checked(clientTokenAnswer, answer, 'The client token').clientToken;
  }
}

const busyStatuses = [408, 425, 429];

/** Only a server that understood the question and refused it is sure to refuse it again. */
const mayPass = (failure: unknown): boolean =>
  !(failure instanceof NetworkError) ||
  failure.statusCode >= 500 ||
  busyStatuses.includes(failure.statusCode);
