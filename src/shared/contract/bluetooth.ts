import { BluetoothPairingEvents as Events } from '../events';
import { type BluetoothPairedDevice, type enumSecureConnectionMode } from '../models';
import { push, reserved, send } from './channel';
import { type ErrorText } from './general';

/** Every request names the dongle. What happens meanwhile is pushed with the state of the dongle. */
export const bluetooth = {
  [Events.BluetoothResetSearchedDevices]: reserved,
  [Events.BluetoothUpdateSelectedPairedDevice]: send<[dongleId: string, address: string]>(),

  [Events.GetSecureConnection]: send<[dongleId: string]>().answeredOn(Events.GetSecureConnectionComplete),
  [Events.GetSecureConnectionComplete]: push<[mode?: enumSecureConnectionMode]>(),

  [Events.BluetoothSearchNewDevices]: send<[dongleId: string]>().answeredOn(
    Events.BluetoothSearchNewDevicesComplete,
  ),
  [Events.BluetoothSearchNewDevicesComplete]: push<[error?: ErrorText]>(),
  [Events.BluetoothStopSearchNewDevices]: send<[dongleId: string]>().answeredOn(
    Events.BluetoothStopSearchNewDevicesComplete,
  ),
  [Events.BluetoothStopSearchNewDevicesComplete]: push<[error?: ErrorText]>(),
  [Events.BluetoothConnectToSearchedDevices]: send<
    [dongleId: string, device: BluetoothPairedDevice]
  >().answeredOn(Events.BluetoothConnectToSearchedDevicesComplete),
  [Events.BluetoothConnectToSearchedDevicesComplete]: push<[error?: ErrorText]>(),
  [Events.BluetoothSearchAndConnectToNewDevices]: send<[dongleId: string]>().answeredOn(
    Events.BluetoothSearchAndConnectToNewDevicesComplete,
  ),
  [Events.BluetoothSearchAndConnectToNewDevicesComplete]: push<[error?: ErrorText]>(),

  [Events.BluetoothConnectDevice]: send<[dongleId: string]>().answeredOn(
    Events.BluetoothConnectDeviceComplete,
  ),
  [Events.BluetoothConnectDeviceComplete]: push<[error?: ErrorText]>(),
  [Events.BluetoothDisconnectDevice]: send<[dongleId: string]>().answeredOn(
    Events.BluetoothDisconnectDeviceComplete,
  ),
  [Events.BluetoothDisconnectDeviceComplete]: push<[error?: ErrorText]>(),
  [Events.BluetoothSetAutoPairing]: send<[dongleId: string, on: boolean]>().answeredOn(
    Events.BluetoothSetAutoPairingComplete,
  ),
  [Events.BluetoothSetAutoPairingComplete]: push<[error?: ErrorText]>(),
};
