/*
 * Passes Bluetooth requests from pages to the Bluetooth service and keeps those that act on a
 * device away from one that is being updated. Two wrappers do this: order for channels whose first
 * argument is the dongle, change for those that send one request object. In both, the check runs
 * before the service is called, and a refusal reaches the page as text in the same way as a
 * failure of the service. Requests outside the wrappers go to the service without that check.
 */
import { BluetoothPairingEvents, EventsDescriptor } from '@shared/events';
import { type BluetoothService } from '../../services/bluetooth/bluetooth.service';
import { refuseDuringUpdate, type UpdateGuard } from '../being-updated';
import { type Handlers, reasonOf, reply, type Safe, type Work } from '../handlers';

/**
 * The guard's own services come with UpdateGuard, which is why the whole object is handed to
 * refuseDuringUpdate.
 */
interface BluetoothServices extends UpdateGuard {
  readonly bluetooth: BluetoothService;
}

export const bluetoothHandlers = (services: BluetoothServices): Handlers => {
  const { bluetooth } = services;

  /** The service answers with an error text itself; whatever it did not expect becomes one too. */
  const order = <More extends unknown[]>(
    work: Work<[dongleId: string, ...More], string>,
  ): Safe<[dongleId: string, ...More], [string]> => ({
    // The refusal is thrown inside the work, so that otherwise can turn it into the reply. Outside
    // of it, the page would wait for an answer.
    work: async (dongleId, ...more) => {
      refuseDuringUpdate(services, dongleId);
      // The array is the list of reply arguments: the text "busy" from the service is sent as
      // ["busy"], the same shape that otherwise gives.
      return [await work(dongleId, ...more)];
    },
    otherwise: (error) => [reasonOf(error)],
    report: 'told',
  });

  // Like order, but the device id is a field of the request and the answer is a bare value instead
  // of a list of arguments. A new channel has to use the wrapper that fits its way of replying.
  const change = <Change extends { deviceId: string }, Text extends string | undefined>(
    work: Work<[Change], Text>,
  ): Safe<[Change], Text | string> => ({
    work: (request) => {
      refuseDuringUpdate(services, request.deviceId);
      return work(request);
    },
    otherwise: reasonOf,
    report: 'told',
  });

  return {
    [BluetoothPairingEvents.BluetoothUpdateSelectedPairedDevice]: (dongle, address) =>
      bluetooth.updateSelectedBTPairedDevice(dongle, address),
    [BluetoothPairingEvents.GetSecureConnection]: reply(undefined, (dongle) =>
      bluetooth.getSecureConnectionMode(dongle),
    ),
    [BluetoothPairingEvents.BluetoothSearchNewDevices]: order((dongle) =>
      bluetooth.searchForNewBTDevices(dongle),
    ),
    [BluetoothPairingEvents.BluetoothStopSearchNewDevices]: order((dongle) =>
      bluetooth.stopSearchForNewBTDevices(dongle),
    ),
    [BluetoothPairingEvents.BluetoothConnectToSearchedDevices]: order((dongle, device) =>
      bluetooth.connectToSearchedDevice(dongle, device),
    ),
    [BluetoothPairingEvents.BluetoothSearchAndConnectToNewDevices]: order((dongle) =>
      bluetooth.searchAndConnectToNewBTDevice(dongle),
    ),
    [BluetoothPairingEvents.BluetoothConnectDevice]: order((dongle) => bluetooth.connectBTDevice(dongle)),
    [BluetoothPairingEvents.BluetoothDisconnectDevice]: order((dongle) =>
      bluetooth.disconnectBTDevice(dongle),
    ),
    [BluetoothPairingEvents.BluetoothSetAutoPairing]: order((dongle, isOn) =>
      bluetooth.setAutoPairingStatus(dongle, isOn),
    ),

    // The list can be asked for during an update too, as far as this table is concerned.
    [EventsDescriptor.BluetoothGetPairingListAsync]: ({ deviceId }) =>
      bluetooth.getPairingListAsync(deviceId),
    [EventsDescriptor.BluetoothConnectPairedDeviceAsync]: change(({ deviceId, btDevice }) =>
      bluetooth.connectToBTPairedDevice(deviceId, btDevice),
    ),
    [EventsDescriptor.BluetoothDisconnectPairedDeviceAsync]: change(({ deviceId, pairedDevice }) =>
      bluetooth.disconnectFromBTPairedDevice(deviceId, pairedDevice),
    ),
    [EventsDescriptor.BluetoothClearPairedDeviceAsync]: change(({ deviceId, pairedDevice }) =>
      bluetooth.clearPairedDeviceAsync(deviceId, pairedDevice),
    ),
    [EventsDescriptor.BluetoothUnpairSelectedDevice]: change(({ deviceId, btDevice }) =>
      bluetooth.unpairSelectedDevice(deviceId, btDevice),
    ),
  };
};
