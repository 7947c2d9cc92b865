import { type Identified, isSameDevice } from './same-device';

/** One way in which a device is connected to the computer. */
export interface Connection extends Identified {
  readonly id: string;
  /** The dongle or base that the device is behind. */
  readonly parentDeviceId?: string;
  readonly connectionType?: number;
}

/** How devices are connected just now, from the first moment on. */
export class Connections {
  private all: readonly Connection[] = [];

  add(connection: Connection): void {
    this.all = [...this.all, connection];
  }

  remove(connection: Connection): void {
    this.all = this.all.filter((other) => other !== connection);
  }

  find(id: string): Connection | undefined {
    return this.all.find((connection) => connection.id === id);
  }

  /**
   * Those of the device, of the dongle or base behind any of them, and of all other headsets there. Whatever is done to
   * one of these passes the way that the others need, so it must not restart meanwhile.
   */
  sharedWith(device: Identified): Connection[] {
    const own = this.all.filter((one) => isSameDevice(one, device));
    const ways = new Set(
      own.flatMap(({ deviceId, parentDeviceId = deviceId }) => [deviceId, parentDeviceId]),
    );
    return this.all.filter(
      ({ deviceId, parentDeviceId = deviceId }) => ways.has(deviceId) || ways.has(parentDeviceId),
    );
  }
}
