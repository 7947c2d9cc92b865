import { type enumWLANProtocol, storageKeys, timing } from '@shared/models';
import { app } from 'electron';
import { ReplaySubject, Subject } from 'rxjs';
import * as v from 'valibot';
import { environment } from '../../environments/environment';
import { checked } from './checked';
import { type Clock, systemClock, wait } from '../../helpers/clock';
import { getSystemInfoStart, type MorvaSystemInfo } from './system-info';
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

const clientTokenAnswer = v.object({ clientToken: v.pipe(v.string(), v.nonEmpty()) });

/** Gets what an IT department, or the maker for everyone else, prescribes for this installation. */
export class PackageConfigurationService {
  /** Nothing before a download has ended for good. */
  readonly isPackageTokenValid = new ReplaySubject<boolean>(1);
  readonly isConfigServerError = new ReplaySubject<boolean>(1);
  readonly applicationAnalyticsEventReady = new Subject<MorvaSystemInfo>();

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
    private readonly storage: Pick<StorageService, 'setItems' | 'getSecret' | 'setSecret'>,
    private readonly windows: { updateTitle(): void },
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
    return managedByOndrix ? (ondrixUrl ?? '') : environment.defaultOndrixUrl;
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
    const settings = managedSettingsOf(description, operatingSystem);
    this.appSettings.setManagedAppSettings(settings);
    this.storage.setItems([
      [storageKeys.KEY_ONDRIX_PACKAGE, managedByOndrix ? description.name : ''],
      ...settings.map((setting) => [setting.key, setting] as const),
    ]);
    this.configuration = configurationOf(description);
    this.windows.updateTitle();
    this.appSettings.cleanLocksManagedSettings();
  }

  /** Tells the windows what is wrong once it is certain that it lasts. */
  private async tryAgain(firstFailure: unknown): Promise<void> {
    this.isRetrying = true;
    const { successes } = this;
    const failures = [firstFailure];
    const end = this.clock.now() + timing.CONFIG_DOWNLOAD_MAX_DURATION_MS;
    while (failures.length <= timing.CONFIG_DOWNLOAD_MAX_RETRIES && this.clock.now() < end) {
      await wait(this.clock, timing.CONFIG_DOWNLOAD_RETRY_DELAY_MS);
      if (this.successes === successes) await this.download().catch((error) => failures.push(error));
      if (this.successes !== successes) break;
    }
    this.isRetrying = false;
    if (this.successes !== successes) return;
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
