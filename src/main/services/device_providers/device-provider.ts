import type { DeviceType } from '@ostrel/morva-sdk';

/** The one source of devices: the device SDK, or recordings of devices. */
export interface IDeviceProvider {
  /** Resolves once discovery runs; devices may be reported before that. */
  initialize(
    onFirstScanDone: () => void,
    onAttach: (device: DeviceType) => Promise<void>,
    onDetach: (device: DeviceType) => void,
  ): Promise<void>;
  getVersion(): Promise<string>;
  /** Resolves when the start is over. */
  getProviderReady(): Promise<void>;
  dispose(): Promise<void>;
}
