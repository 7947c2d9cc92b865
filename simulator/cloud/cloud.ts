import { version } from '../../package.json';
import application from './data/application.json';
import configuration from './data/configuration.json';
import { products } from './products';
import { FirmwareShelf } from './shelf';

/** What an IT department, or the maker for everyone else, prescribes. */
export interface Configuration {
  id: string;
  name: string;
  lastModified: string;
  /** "{cloud}" in a value stands for the cloud's own address. */
  managedAppSettings: unknown[];
  managedDevices: unknown[];
  unsecuredNetworkProtocols?: unknown[];
}

/** All that the maker's services know, and what they were told. */
export class Cloud {
  readonly firmware = new FirmwareShelf();
  /** At first the one that is being built here. */
  application = { version, ...application };
  configuration: Configuration = structuredClone(configuration);
  /** Of the texts and pictures that the device SDK needs for a device. */
  resourceVersion = '1';
  /** That were given out. */
  readonly clientTokens: string[] = [];
  readonly analytics: { kind: string; records: unknown[] }[] = [];

  configure(changes: Partial<Configuration>): void {
    this.configuration = { ...this.configuration, lastModified: new Date().toISOString(), ...changes };
  }

  /** @param settings as a configuration lists them */
  prescribe(name: string, settings: object): void {
    const { vendorId: vid, productId: pid, variant, firmware: firmwareVersion } = products[name];
    const identification = { vid, pid, variantType: variant };
    this.configure({ managedDevices: [{ identification, firmwareVersion, ...settings }] });
  }
}
