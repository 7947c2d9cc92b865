import { BluetoothPairingEvents, EventsDescriptor } from '@shared/events';
import { type BluetoothService } from '../../services/bluetooth/bluetooth.service';
import { type Handlers, reasonOf, reply, type Safe, type Work } from '../handlers';

/** The service answers with an error text itself; whatever it did not expect becomes one too. */
const replyText = <Args extends unknown[]>(work: Work<Args, string>): Safe<Args, [string]> => ({
  work: async (...args) => [await work(...args)],
  otherwise: (error) => [reasonOf(error)],
  report: 'told',
});

const resultText = <Args extends unknown[], Text extends string | undefined>(
  work: Work<Args, Text>,
): Safe<Args, Text | string> => ({
  work,
  otherwise: reasonOf,
  report: 'told',
});

export const bluetoothHandlers = ({ bluetooth }: { bluetooth: BluetoothService }): Handlers => ({
  [BluetoothPairingEvents.BluetoothUpdateSelectedPairedDevice]: (dongle, address) =>
    bluetooth.updateSelectedBTPairedDevice(dongle, address),
  [BluetoothPairingEvents.GetSecureConnection]: reply(undefined, (dongle) =>
    bluetooth.getSecureConnectionMode(dongle),
  ),
  [BluetoothPairingEvents.BluetoothSearchNewDevices]: replyText((dongle) =>
    bluetooth.searchForNewBTDevices(dongle),
  ),
  [BluetoothPairingEvents.BluetoothStopSearchNewDevices]: replyText((dongle) =>
    bluetooth.stopSearchForNewBTDevices(dongle),
  ),
  [BluetoothPairingEvents.BluetoothConnectToSearchedDevices]: replyText((dongle, device) =>
    bluetooth.connectToSearchedDevice(dongle, device),
  ),
  [BluetoothPairingEvents.BluetoothSearchAndConnectToNewDevices]: replyText((dongle) =>
    bluetooth.searchAndConnectToNewBTDevice(dongle),
  ),
  [BluetoothPairingEvents.BluetoothConnectDevice]: replyText((dongle) => bluetooth.connectBTDevice(dongle)),
  [BluetoothPairingEvents.BluetoothDisconnectDevice]: replyText((dongle) =>
    bluetooth.disconnectBTDevice(dongle),
  ),
  [BluetoothPairingEvents.BluetoothSetAutoPairing]: replyText((dongle, isOn) =>
    bluetooth.setAutoPairingStatus(dongle, isOn),
  ),

  [EventsDescriptor.BluetoothGetPairingListAsync]: ({ deviceId }) => bluetooth.getPairingListAsync(deviceId),
  [EventsDescriptor.BluetoothConnectPairedDeviceAsync]: resultText(({ deviceId, btDevice }) =>
    bluetooth.connectToBTPairedDevice(deviceId, btDevice),
  ),
  [EventsDescriptor.BluetoothDisconnectPairedDeviceAsync]: resultText(({ deviceId, pairedDevice }) =>
    bluetooth.disconnectFromBTPairedDevice(deviceId, pairedDevice),
  ),
  [EventsDescriptor.BluetoothClearPairedDeviceAsync]: resultText(({ deviceId, pairedDevice }) =>
    bluetooth.clearPairedDeviceAsync(deviceId, pairedDevice),
  ),
  [EventsDescriptor.BluetoothUnpairSelectedDevice]: resultText(({ deviceId, btDevice }) =>
    bluetooth.unpairSelectedDevice(deviceId, btDevice),
  ),
});
