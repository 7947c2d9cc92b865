import { type MorvaBluetoothDevice, timing } from '@shared/models';

import { type DevicesService } from '../devices/devices.service';
import { type DeviceEventsSender } from '../windows/device-events-sender';
import { settle } from './pairing-list';

export type BluetoothListener = Pick<DeviceEventsSender, 'deviceBluetoothDataUpdated'>;

type Flag = {
  [Name in keyof MorvaBluetoothDevice]-?: NonNullable<MorvaBluetoothDevice[Name]> extends boolean
    ? Name
    : never;
}[keyof MorvaBluetoothDevice];

export type Attempt = 'connect' | 'disconnect';

/** What is known of each dongle's headsets. It stands in the dongle's record; the windows see each change. */
export class DongleStates {
  private readonly wishes = new Map<string, object>();
  private readonly news = new Map<string, object>();
  private readonly followUps = new Map<string, { attempt: Attempt; timer: NodeJS.Timeout; end(): void }>();

  constructor(
    private readonly devices: Pick<DevicesService, 'deviceDetachEvent' | 'getDevice' | 'setDeviceBtData'>,
    private readonly listener: BluetoothListener,
  ) {
    devices.deviceDetachEvent.subscribe((id) => {
      this.wishes.delete(id);
      this.news.delete(id);
    });
  }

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

  /**
   * Looks after an attempt when the dongle has had its time. The dongle can do one thing at a time, so the next attempt
   * takes the place of this one. Answers what was found, or nothing when nobody had to look.
   */
  later<Found>(
    id: string,
    attempt: Attempt,
    look: (bt: MorvaBluetoothDevice) => Found | Promise<Found>,
  ): Promise<Found | undefined> {
    this.forget(id);
    return new Promise((resolve) => {
      const timer = setTimeout(() => {
        this.followUps.delete(id);
        const bt = this.of(id); // none if the dongle is gone
        resolve(bt && look(bt));
      }, timing.BT_PAIRING_TIMEOUT).unref();
      this.followUps.set(id, { attempt, timer, end: () => resolve(undefined) });
    });
  }

  clearLater(id: string, attempt: Attempt, flag: Flag): void {
    void this.later(id, attempt, (bt) => {
      if (bt[flag]) this.change(id, { [flag]: false });
    });
  }

  /** The dongle has done it. */
  succeeded(id: string, attempt: Attempt): void {
    if (this.followUps.get(id)?.attempt === attempt) this.forget(id);
  }

  /** Whatever was under way gives way to what the user wants now. Answers whether that is still so. */
  beginAnew(id: string): () => boolean {
    const wish = {};
    this.wishes.set(id, wish);
    this.forget(id);
    const bt = this.of(id);
    if (bt) settle(bt);
    return () => this.wishes.get(id) === wish;
  }

  /** What the dongle was asked before is out of date. Answers whether this is still the newest that is known. */
  outdate(id: string): () => boolean {
    const news = {};
    this.news.set(id, news);
    return () => this.news.get(id) === news;
  }

  private forget(id: string): void {
    const followUp = this.followUps.get(id);
    if (!followUp) return;
    clearTimeout(followUp.timer);
    this.followUps.delete(id);
    followUp.end();
  }
}
