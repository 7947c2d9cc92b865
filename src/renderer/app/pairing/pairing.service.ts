import { Injectable, inject } from '@angular/core';
import { BluetoothPairingEvents, EventsDescriptor, EventsDescriptorDevice } from '@shared/events';
import { ChannelRequests } from '../window/channels/channel-requests';
import { ToastService } from '../controls/toasts/toast.service';

/**
 * What can be asked of a dongle. Whatever changes by it shows in the dongle's record, in the field `bt`; most requests
 * only tell whether the dongle took them, and fail with the reason if not.
 */
@Injectable({ providedIn: 'root' })
export class PairingService extends ChannelRequests {
  private readonly toasts = inject(ToastService);

  readonly searchForNewBTDevices = this.telling(BluetoothPairingEvents.BluetoothSearchNewDevices);
  readonly stopSearchForNewBTDevices = this.telling(BluetoothPairingEvents.BluetoothStopSearchNewDevices);
  readonly connectToSearchedDevice = this.telling(BluetoothPairingEvents.BluetoothConnectToSearchedDevices);

  readonly updateSelectedBTPairedDevice = this.sending(
    BluetoothPairingEvents.BluetoothUpdateSelectedPairedDevice,
  );
  readonly connectToBTPairedDevice = failing(
    this.invokingWith(EventsDescriptor.BluetoothConnectPairedDeviceAsync, 'deviceId', 'btDevice'),
  );
  readonly disconnectFromBTPairedDevice = failing(
    this.invokingWith(EventsDescriptor.BluetoothDisconnectPairedDeviceAsync, 'deviceId', 'pairedDevice'),
  );
  readonly getPairingListAsync = this.invokingWith(EventsDescriptor.BluetoothGetPairingListAsync, 'deviceId');
  readonly unpairSelectedDevice = failing(
    this.invokingWith(EventsDescriptor.BluetoothUnpairSelectedDevice, 'deviceId', 'btDevice'),
  );

  /** The same for dongles that know one headset only. */
  readonly searchAndConnectToNewBTDevice = this.telling(
    BluetoothPairingEvents.BluetoothSearchAndConnectToNewDevices,
  );
  readonly connectBTDevice = this.telling(BluetoothPairingEvents.BluetoothConnectDevice);
  readonly disconnectBTDevice = this.telling(BluetoothPairingEvents.BluetoothDisconnectDevice);

  readonly setAutoPairingStatus = this.telling(BluetoothPairingEvents.BluetoothSetAutoPairing);
  readonly getSecureConnectionMode = this.asking(BluetoothPairingEvents.GetSecureConnection);

  readonly isDECTHeadset = this.invokingWith(EventsDescriptorDevice.CheckIfIsDectHeadset, 'deviceId');
  readonly pairViaCable = this.invokingWith(EventsDescriptorDevice.PairViaCable, 'dongleId', 'headsetId');

  /**
   * For a request whose outcome is seen in the dongle's record, and a failure nowhere. The reason is a code of the
   * device, which the service process has logged.
   */
  async attempt(request: Promise<void>): Promise<void> {
    try {
      await request;
    } catch {
      this.toasts.alert('Action was not successful');
    }
  }
}

/** Turns an answer that is the text of what went wrong into a failure. */
const failing =
  <Args extends unknown[]>(request: (...args: Args) => Promise<string | undefined>) =>
  async (...args: Args): Promise<void> => {
    const reason = await request(...args);
    if (reason) throw new Error(reason);
  };
