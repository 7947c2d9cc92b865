/*
 * Offers a program the SDK's entry point, backed by the simulated desk. Creating an application
 * offers the simulator's controls; discovery then passes the desk's devices on through an emitter
 * that belongs to this application alone. Listeners should be in place before discovery begins,
 * since events are not kept for latecomers.
 */
import { EventEmitter } from 'node:events';
import { theDesk } from './the-desk';
import { offerControls } from './controls';
import type { DeviceType } from './device-type';

/** The version of the SDK that is simulated. */
const SDK_VERSION = '3.38.1';

export interface ApplicationConfiguration {
  blockAllNetworkAccess: boolean;
  baseUrl_capabilities: string;
  baseUrl_fw: string;
}

interface ApplicationEvents {
  firstScanDone: [];
  attach: [device: DeviceType];
  detach: [device: DeviceType];
}

export interface MorvaApplication {
  on<Name extends keyof ApplicationEvents>(
    event: Name,
    listener: (...args: ApplicationEvents[Name]) => void,
  ): void;
  off<Name extends keyof ApplicationEvents>(
    event: Name,
    listener: (...args: ApplicationEvents[Name]) => void,
  ): void;
  commenceDiscoveryAsync(): Promise<void>;
  getSDKVersionAsync(): Promise<string>;
  disposeAsync(disposeDevices: boolean): Promise<void>;
}

export async function createMorvaApplication(
  _applicationKey: string,
  _configuration: ApplicationConfiguration,
  _isDefault: boolean,
): Promise<MorvaApplication> {
  const endSimulation = offerControls();
  const desk = theDesk();
  const events = new EventEmitter();
  const attach = (device: DeviceType) => events.emit('attach', device);
  const detach = (device: DeviceType) => events.emit('detach', device);
  return {
    on: (event, listener) => void events.on(event, listener),
    off: (event, listener) => void events.off(event, listener),
    async commenceDiscoveryAsync() {
      // Read before subscribing, so that devices already there are announced by the loop below and
      // later ones by the desk's events.
      const present = desk.attached;
      desk.events.on('attach', attach).on('detach', detach);
      // Microtasks run before `setImmediate`, so a program hears of each device already present
      // before it hears that the first scan is done.
      for (const { handle } of present) queueMicrotask(() => attach(handle));
      setImmediate(() => events.emit('firstScanDone'));
    },
    getSDKVersionAsync: async () => SDK_VERSION,
    async disposeAsync() {
      // From here on the emitter has no listeners, so a device that comes or goes is no longer
      // reported to the program.
      events.removeAllListeners();
      endSimulation();
    },
  };
}
