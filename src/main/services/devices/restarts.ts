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
  /** By the connection that it has left by. */
  device: DeviceAdapter;
  hasLeft: boolean;
  timer?: NodeJS.Timeout;
  readonly whoWaits: ((isBack: boolean) => void)[];
}

/**
 * Devices that the program has sent into a restart. The registry loses them while they are away, as any device that
 * goes; windows keep them, marked as restarting, so that nobody is asked to plug in what comes back by itself.
 */
export class DeviceRestarts {
  /** By the id of the device, which may get another connection meanwhile. */
  private readonly restarts = new Map<string, Restart>();

  constructor(
    private readonly windows: Pick<Neighbours['windows'], 'deviceUpdated' | 'deviceDettached'>,
    /** Lets another connection take the place of one that isn't back. Answers whether there is one. */
    private readonly standInFor: (device: DeviceAdapter) => boolean,
  ) {}

  /** The devices that have gone and are expected back. */
  get away(): DeviceAdapter[] {
    return [...this.restarts.values()].filter(({ hasLeft }) => hasLeft).map(({ device }) => device);
  }

  /** Gives an order that restarts the device unless it is refused. The device may be gone before it has answered. */
  async during(device: DeviceAdapter, order: () => Promise<number>): Promise<number> {
    if (this.restarts.has(device.deviceId)) return order();
    const restart: Restart = { device, hasLeft: false, whoWaits: [] };
    this.restarts.set(device.deviceId, restart);
    let code: number | undefined;
    try {
      code = await order();
      return code;
    } finally {
      if (code === undefined || !accepted.includes(code)) this.end(restart, false);
      else if (!restart.hasLeft) this.expect(restart, LEAVES_MS);
    }
  }

  /** Whether the device that goes is expected back. */
  leaves(device: DeviceAdapter): boolean {
    const restart = this.restarts.get(device.deviceId);
    if (!restart) return false;
    restart.device = device;
    restart.hasLeft = true;
    this.expect(restart, RETURNS_MS);
    return true;
  }

  /**
   * The device is there again, though not listed yet: nobody has to look after it. Answers the id that it had, if it is
   * expected.
   */
  arrives(device: Pick<DeviceAdapter, 'productId' | 'serialNumber'>): string | undefined {
    const before = this.findAway(device);
    if (before) this.expect(this.restarts.get(before.deviceId)!, LISTED_MS);
    return before?.deviceId;
  }

  returns(device: DeviceAdapter): void {
    const before = this.findAway(device);
    // A camera may come back by another path: then it is a new one to the windows.
    if (before) this.end(this.restarts.get(before.deviceId)!, before.deviceId === device.deviceId);
  }

  /** Settles when the restart of the device is over, with whether it is back. */
  async isBack(deviceId: string): Promise<boolean> {
    const restart = this.restarts.get(deviceId);
    return restart ? new Promise((resolve) => restart.whoWaits.push(resolve)) : true;
  }

  private findAway({ productId, serialNumber }: Pick<DeviceAdapter, 'productId' | 'serialNumber'>) {
    return this.away.find((one) => one.productId === productId && one.serialNumber === serialNumber);
  }

  private expect(restart: Restart, limit: number): void {
    clearTimeout(restart.timer);
    restart.timer = setTimeout(() => this.end(restart, !restart.hasLeft), limit);
    this.mark(restart.device, true);
  }

  private end(restart: Restart, isBack: boolean): void {
    const { device, hasLeft, whoWaits } = restart;
    if (this.restarts.get(device.deviceId) !== restart) return;
    clearTimeout(restart.timer);
    this.restarts.delete(device.deviceId);
    if (!hasLeft) this.mark(device, false);
    else if (!isBack && !this.standInFor(device)) this.windows.deviceDettached(device.deviceId);
    for (const tell of whoWaits) tell(isBack);
  }

  private mark(device: DeviceAdapter, isRestarting: boolean): void {
    if (device.isRestarting === isRestarting) return;
    device.isRestarting = isRestarting;
    this.windows.deviceUpdated(device, false);
  }
}
