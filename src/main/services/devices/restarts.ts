import { enumAPIReturnCode } from '@shared/models';

import { type DeviceAdapter } from './device-adapter';
import { type Neighbours } from './neighbours';

/** A device that hasn't gone by then restarts in its place. */
const LEAVES_MS = 10_000;
/** A device that takes longer needs the user's help. */
const RETURNS_MS = 60_000;
/** Once it is there again, it is asked about itself, and may leave several questions open. */
const LISTED_MS = 120_000;

const accepted: readonly number[] = [
  enumAPIReturnCode.Return_Ok,
  enumAPIReturnCode.Device_Rebooted,
  enumAPIReturnCode.Device_Rebooted_May_Need_Reconnect,
];

interface Restart {
  hasLeft: boolean;
  timer?: NodeJS.Timeout;
  readonly whoWaits: ((isBack: boolean) => void)[];
}

/**
 * Devices that the program has sent into a restart. The registry loses them while they are away, as any device that
 * goes; windows keep them, marked as restarting, so that nobody is asked to plug in what comes back by itself.
 */
export class DeviceRestarts {
  private readonly restarts = new Map<DeviceAdapter, Restart>();

  constructor(
    private readonly windows: Pick<Neighbours['windows'], 'deviceUpdated' | 'deviceDettached'>,
    /** Lets another connection take the place of one that isn't back. Answers whether there is one. */
    private readonly standInFor: (device: DeviceAdapter) => boolean,
  ) {}

  /** The devices that have gone and are expected back. */
  get away(): DeviceAdapter[] {
    return [...this.restarts].filter(([, { hasLeft }]) => hasLeft).map(([device]) => device);
  }

  /** Gives an order that restarts the device unless it is refused. The device may be gone before it has answered. */
  async during(device: DeviceAdapter, order: () => Promise<number>): Promise<number> {
    if (this.restarts.has(device)) return order();
    const restart: Restart = { hasLeft: false, whoWaits: [] };
    this.restarts.set(device, restart);
    let code: number | undefined;
    try {
      code = await order();
      return code;
    } finally {
      if (code === undefined || !accepted.includes(code)) this.end(device, false);
      else if (!restart.hasLeft) this.expect(device, restart, LEAVES_MS);
    }
  }

  /** Whether the device that goes is expected back. */
  leaves(device: DeviceAdapter): boolean {
    const restart = this.restarts.get(device);
    if (!restart) return false;
    restart.hasLeft = true;
    this.expect(device, restart, RETURNS_MS);
    return true;
  }

  /** The device is there again, though not listed yet: nobody has to look after it. */
  arrives(device: Pick<DeviceAdapter, 'productId' | 'serialNumber'>): void {
    const before = this.findAway(device);
    if (before) this.expect(before, this.restarts.get(before)!, LISTED_MS);
  }

  /** Tells the windows, by the new record, whose place the device takes. */
  returns(device: DeviceAdapter): void {
    const before = this.findAway(device);
    if (!before) return;
    device.formerId = before.deviceId;
    this.end(before, true);
  }

  /** Settles when the restart of the device is over, with whether it is back. */
  async isBack(deviceId: string): Promise<boolean> {
    const found = [...this.restarts].find(([device]) => device.deviceId === deviceId);
    return found ? new Promise((resolve) => found[1].whoWaits.push(resolve)) : true;
  }

  private findAway({ productId, serialNumber }: Pick<DeviceAdapter, 'productId' | 'serialNumber'>) {
    return this.away.find((one) => one.productId === productId && one.serialNumber === serialNumber);
  }

  private expect(device: DeviceAdapter, restart: Restart, limit: number): void {
    clearTimeout(restart.timer);
    restart.timer = setTimeout(() => this.end(device, !restart.hasLeft), limit);
    this.mark(device, true);
  }

  private end(device: DeviceAdapter, isBack: boolean): void {
    const restart = this.restarts.get(device);
    if (!restart) return;
    clearTimeout(restart.timer);
    this.restarts.delete(device);
    if (!restart.hasLeft) this.mark(device, false);
    else if (!isBack && !this.standInFor(device)) this.windows.deviceDettached(device.deviceId);
    for (const tell of restart.whoWaits) tell(isBack);
  }

  private mark(device: DeviceAdapter, isRestarting: boolean): void {
    if (device.isRestarting === isRestarting) return;
    device.isRestarting = isRestarting;
    this.windows.deviceUpdated(device, false);
  }
}
