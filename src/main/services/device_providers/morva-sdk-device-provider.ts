import { type MorvaApplication } from '@ostrel/morva-sdk';

import { environment } from '../../environments/environment';
import { inTime } from '../../helpers/time';
import { type LoggingService } from '../logging/logging.service';
import { type IDeviceProvider } from './device-provider';

/** In milliseconds. The start of the program has waited for the configuration already. */
const CONFIGURATION_WAIT = 100;

interface PackageConfiguration {
  initialize(): Promise<unknown>;
  readonly morvaConfiguration: { readonly manifestEndpoint?: string; readonly firmwareEndpoint?: string };
}

/** The devices that the maker's SDK finds. */
export class MorvaSDKDeviceProvider implements IDeviceProvider {
  private isInitialized = false;
  private morvaApplication?: MorvaApplication;
  private endStart: () => void = () => undefined;
  private readonly started = new Promise<void>((resolve) => (this.endStart = resolve));

  constructor(
    private readonly config: PackageConfiguration,
    private readonly loggingService: Pick<LoggingService, 'warn'>,
  ) {}

  async initialize(...[onFirstScanDone, onAttach, onDetach]: Parameters<IDeviceProvider['initialize']>) {
    try {
      // Loaded here, so that it holds up no window, and one that can't be loaded costs the devices only.
      const { createMorvaApplication } = await import('@ostrel/morva-sdk');
      const application = await createMorvaApplication(
        environment.sdkApplicationKey,
        { blockAllNetworkAccess: true, ...(await this.readEndpoints()) },
        true,
      );
      this.morvaApplication = application;
      application.on('firstScanDone', onFirstScanDone);
      application.on('attach', (device) => void onAttach(device));
      application.on('detach', onDetach);
      await application.commenceDiscoveryAsync();
      this.isInitialized = true;
    } finally {
      // Whoever waits to read the SDK's log needs it most after a failure.
      this.endStart();
    }
  }

  getVersion(): Promise<string> {
    if (!this.isInitialized || !this.morvaApplication)
      throw new Error('Can not call getVersion until SDK provider is initialized');
    return this.morvaApplication.getSDKVersionAsync();
  }

  getProviderReady(): Promise<void> {
    return this.started;
  }

  async dispose(): Promise<void> {
    if (!this.morvaApplication) throw new Error('The device SDK was not started');
    await this.morvaApplication.disposeAsync(true);
  }

  private async readEndpoints(): Promise<{ baseUrl_capabilities: string; baseUrl_fw: string }> {
    const configured = this.config.initialize().then(
      () => true,
      () => false,
    );
    if (!(await inTime(CONFIGURATION_WAIT, configured, false))) {
      const text = 'using empty string values to initialize SDK';
      this.loggingService.warn('MorvaSDKDeviceProvider', 'initialize', text);
      return { baseUrl_capabilities: '', baseUrl_fw: '' };
    }
    const { manifestEndpoint, firmwareEndpoint } = this.config.morvaConfiguration;
    return { baseUrl_capabilities: manifestEndpoint ?? '', baseUrl_fw: firmwareEndpoint ?? '' };
  }
}
