import { type MorvaBluetoothDevice, timing } from '@shared/models';

import { type DevicesService } from '../devices/devices.service';

export interface BluetoothListener {
  deviceBluetoothDataUpdated(id: string, bt: MorvaBluetoothDevice): void;
}

type Flag = {
  [Name in keyof MorvaBluetoothDevice]-?: NonNullable<MorvaBluetoothDevice[Name]> extends boolean
    ? Name
    : never;
}[keyof MorvaBluetoothDevice];

/** What is known of each dongle's headsets. It stands in the dongle's record; the windows see each change. */
export class DongleStates {
  constructor(
    private readonly devices: Pick<DevicesService, 'getDevice' | 'setDeviceBtData'>,
    private readonly listener: BluetoothListener,
  ) {}

  of(id: string): MorvaBluetoothDevice | undefined {
    return this.devices.getDevice(id)?.bt ?? undefined;
  }

  push(id: string): void {
    const bt = this.of(id);
    if (bt) this.listener.deviceBluetoothDataUpdated(id, bt);
  }

  change(id: string, values: Partial<MorvaBluetoothDevice>): void {
    Object.assign(this.of(id) ?? {}, values);
    this.push(id);
  }

  replace(id: string, bt: MorvaBluetoothDevice): void {
    this.devices.setDeviceBtData(id, bt);
    this.push(id);
  }

  /** When the dongle has had its time; a dongle that is gone by then has no state to look after. */
  later(id: string, look: (bt: MorvaBluetoothDevice) => unknown): void {
    setTimeout(() => {
      const bt = this.of(id);
      if (bt) look(bt);
    }, timing.BT_PAIRING_TIMEOUT).unref();
  }

  clearLater(id: string, flag: Flag): void {
    this.later(id, (bt) => {
      if (bt[flag]) this.change(id, { [flag]: false });
    });
  }
}
