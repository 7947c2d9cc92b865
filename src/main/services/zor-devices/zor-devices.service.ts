/*
 * Joins the operations of all subjects into one service object. The constructor creates a single
 * `AttachedDevices`, hands it to every factory and copies the resulting functions onto the
 * instance. `attachDevice` and `detachDevice` change that same collection, so an operation finds a
 * device by its id once it has been attached. The remaining methods give direct access to the
 * collection.
 */
import type { DeviceType } from '@ostrel/morva-sdk';

import { type LoggingService } from '../logging/logging.service';
import { type NetworkService } from './network.service';
import { AttachedDevices } from './attached-devices';
import { type BatteryNeeds, batteryOperations } from './battery';
import { bluetoothOperations } from './bluetooth';
import { cameraOperations } from './camera';
import { installDevelopmentHooks } from './development-hooks';
import { diagnosticsOperations } from './diagnostics';
import { type FirmwareNeeds, firmwareOperations } from './firmware';
import { identityOperations } from './identity';
import { mediaOperations } from './media';
import { CONNECTION_TIMEOUT, networkOperations } from './network';
import { networkAuthenticationOperations } from './network-authentication';
import { ONDRIX_MANAGEMENT_TIMEOUT, remoteManagementOperations } from './remote-management';
import { settingsOperations } from './settings';

type Logging = Pick<LoggingService, 'debug' | 'info' | 'warn' | 'error'>;

/** Everything that can be asked of a Zor device; each subject has a file of its own. */
function allOperations(
  devices: AttachedDevices,
  logging: Logging,
  networks: NetworkService,
  battery: BatteryNeeds,
  firmware: FirmwareNeeds,
) {
  // Created first because several factories below take it; `authentication` has its own constant
  // because remote management builds on it.
  const identity = identityOperations(devices);
  const authentication = networkAuthenticationOperations(devices, logging, identity);
  // When two subjects use the same name, the later spread wins without a warning, so names must be
  // unique across the factories.
  return {
    ...identity,
    ...settingsOperations(devices, logging, identity),
    ...firmwareOperations(devices, logging, identity, firmware),
    ...bluetoothOperations(devices),
    ...batteryOperations(devices, logging, identity, battery),
    ...mediaOperations(devices, logging),
    ...cameraOperations(devices, identity),
    ...networkOperations(devices, logging, networks),
    ...authentication,
    ...remoteManagementOperations(devices, logging, authentication),
    ...diagnosticsOperations(devices, logging),
  };
}

/** Gives a class the operations as methods, with their types. */
const WithOperations = class {
  constructor(operations: object) {
    // The operations become properties of the instance itself. They would hide a method of the
    // same name in a subclass, because an own property is found before the prototype.
    Object.assign(this, operations);
  }
} as new (operations: ReturnType<typeof allOperations>) => ReturnType<typeof allOperations>;

/** The attached devices of the maker's Zor family, and every operation on them by device id. */
export class ZorDevicesService extends WithOperations {
  readonly ondrixManagementTimeout = ONDRIX_MANAGEMENT_TIMEOUT;
  readonly connectionTimeout = CONNECTION_TIMEOUT;
  private readonly devices: AttachedDevices;

  constructor(
    packageConfiguration: FirmwareNeeds['packageConfiguration'],
    deviceEventsSender: BatteryNeeds['deviceEventsSender'],
    appConfiguration: FirmwareNeeds['appConfiguration'],
    notifier: BatteryNeeds['notifier'],
    analytics: BatteryNeeds['analytics'],
    logging: Logging,
    updateReturnCode: FirmwareNeeds['updateReturnCode'],
    firmwareUpdater: FirmwareNeeds['firmwareUpdater'],
    firmwareInfo: FirmwareNeeds['firmwareInfo'],
    networks: NetworkService,
  ) {
    // Kept in a local constant because `this` can't be used before `super` returns, while the
    // operations passed to `super` already need the collection.
    const devices = new AttachedDevices(logging);
    // The constructor takes its dependencies one by one; here and below they are grouped into what
    // the battery and firmware factories expect.
    const battery = { deviceEventsSender, notifier, analytics };
    const firmware = {
      packageConfiguration,
      appConfiguration,
      updateReturnCode,
      firmwareUpdater,
      firmwareInfo,
    };
    super(allOperations(devices, logging, networks, battery, firmware));
    // Must be the same collection that the operations hold, or attached devices would stay unknown
    // to them.
    this.devices = devices;
    installDevelopmentHooks(devices, appConfiguration);
  }

  /** From now on, whoever asks the device by its id reaches it by this connection. */
  attachDevice(connection: DeviceType): void {
    this.devices.add(connection);
  }

  detachDevice(connection: DeviceType): void {
    this.devices.remove(connection);
  }

  /**
   * Gives undefined for an unknown id, where the operations reject.
   */
  getDeviceType(id: string): DeviceType | undefined {
    return this.devices.find(id);
  }

  getDeviceTypeByEsn(esn: string): DeviceType | undefined {
    return this.devices.findByEsn(esn);
  }

  /**
   * Lets code outside the service log a device error by the same route as the operations.
   */
  LogError(operation: string, device: DeviceType, error: unknown): void {
    this.devices.logError(operation, device, error);
  }
}
