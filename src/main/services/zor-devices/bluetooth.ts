import { type BluetoothPairedDevice } from '@shared/models';

import { codeOf } from '../../helpers/failures';
import { type AttachedDevices, notFound } from './attached-devices';
import { ask, operationsOf, passOn, rethrow, tell } from './device-calls';

/** A device of a dongle's pairing list, as the dongle identifies it. */
type PairingEntry = Pick<BluetoothPairedDevice, 'deviceName' | 'deviceBTAddr' | 'isConnected' | 'isBLE'>;

/** What a dongle does with the headsets around it. The id is that of the dongle. */
export function bluetoothOperations(devices: AttachedDevices) {
  const dongle = operationsOf(devices, {
    bt_searchNewDevices: tell('searchNewDevicesAsync'),
    bt_setBTPairing: tell('setBTPairingAsync'),
    bt_stopBTPairing: tell('stopBTPairingAsync'),
    bt_connectNewDevice: tell('connectNewDeviceAsync'),
    bt_connectPairedDevice: tell('connectPairedDeviceAsync'),
    bt_connectBTDevice: tell('connectBTDeviceAsync'),
    bt_disconnectPairedDevice: tell('disconnectPairedDeviceAsync'),
    bt_disconnectBTDevice: tell('disconnectBTDeviceAsync'),
    bt_unpairSelectedDevice: tell('clearPairedDeviceAsync', rethrow, { notFound: notFound.long }),
    bt_clearPairingList: tell('clearPairingListAsync'),
    bt_setAutoPairing: tell('setAutoPairingAsync'),
    bt_getAutoPairing: ask('getAutoPairingAsync', rethrow),
    bt_isPairingListSupported: ask('isPairingListSupportedAsync', rethrow),
    bt_getPairingList: ask('getPairingListAsync', passOn),
    bt_getConnectedBTDeviceName: ask('getConnectedBTDeviceNameAsync', rethrow),
  });

  return {
    ...dongle,

    getDeviceBlueToothName: dongle.bt_getConnectedBTDeviceName,

    /** Resolves with the text of what went wrong, empty when nothing did. */
    async bt_clearPairedDeviceAsync(id: string, paired: PairingEntry): Promise<string> {
      const device = devices.get(id);
      try {
        const { deviceName, deviceBTAddr, isConnected, isBLE } = paired;
        await device.clearPairedDeviceAsync(deviceName, deviceBTAddr, isConnected, isBLE);
        return '';
      } catch (error) {
        devices.logError('bt_clearPairedDeviceAsync', device, { error, pairedDevice: paired });
        return 'Something went wrong';
      }
    },

    async bt_getSecureConnectionModeAsync(id: string) {
      const device = devices.get(id, 'No device available with id ');
      try {
        return await device.getSecureConnectionModeAsync();
      } catch (error) {
        devices.logError('getSecureConnectionMode', device, error);
        throw new Error(
          `Got error ${codeOf(error)} when trying to get secure connection mode from device ${id}`,
        );
      }
    },
  };
}
