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
  /** By the connection that speaks for it, or that it has left by. */
  device: DeviceAdapter;
  /** One that is arriving is there again, but not listed yet. */
  stage: 'ordered' | 'away' | 'arriving';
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

  /** The devices that have gone and aren't listed again. */
  get away(): DeviceAdapter[] {
    return [...this.restarts.values()].filter(({ stage }) => stage !== 'ordered').map(({ device }) => device);
  }

  /** Gives an order that restarts the device unless it is refused. The device may be gone before it has answered. */
  async during(device: DeviceAdapter, order: () => Promise<number>): Promise<number> {
    if (this.restarts.has(device.deviceId)) return order();
    const restart: Restart = { device, stage: 'ordered', whoWaits: [] };
    this.restarts.set(device.deviceId, restart);
    let code: number | undefined;
    try {
      code = await order();
      return code;
    } finally {
      if (code === undefined || !accepted.includes(code)) this.end(restart, false);
      else if (restart.stage === 'ordered') this.expect(restart, LEAVES_MS);
    }
  }

  /** Another connection speaks for the device now. */
  exchanged(device: DeviceAdapter): void {
    const restart = this.restarts.get(device.deviceId);
    if (restart?.stage !== 'ordered') return;
    device.isRestarting = restart.device.isRestarting;
    restart.device = device;
  }

  /** Whether the device that goes is expected back. It may come and go several times before it is listed. */
  leaves(deviceId: string): boolean {
    const restart = this.restarts.get(deviceId);
    if (!restart) return false;
    restart.stage = 'away';
    this.expect(restart, RETURNS_MS);
    return true;
  }

  /**
   * The device is there again: nobody has to look after it. Answers the id that it had, if it is expected.
   * @param path of a camera. One that comes back by another path is a new one to the windows
   */
  arrives(
    { productId, serialNumber }: Pick<DeviceAdapter, 'productId' | 'serialNumber'>,
    path?: string,
  ): string | undefined {
    const restart = [...this.restarts.values()].find(
      ({ device, stage }) =>
        stage === 'away' && device.productId === productId && device.serialNumber === serialNumber,
    );
    if (!restart) return undefined;
    const { deviceId } = restart.device;
    if (path && path !== deviceId) {
      this.end(restart, false);
      return undefined;
    }
    restart.stage = 'arriving';
    this.expect(restart, LISTED_MS);
    return deviceId;
  }

  /** It is listed again. One that hasn't arrived anew, such as another connection, was told to restart and still leaves. */
  returns(device: DeviceAdapter): void {
    const restart = this.restarts.get(device.deviceId);
    if (restart?.stage === 'arriving') return this.end(restart, true);
    if (restart?.stage !== 'away') return;
    restart.stage = 'ordered';
    restart.device = device;
    this.expect(restart, LEAVES_MS);
  }

  /** Settles when the restart of the device is over, with whether it is back. */
  async isBack(deviceId: string): Promise<boolean> {
    const restart = this.restarts.get(deviceId);
    return restart ? new Promise((resolve) => restart.whoWaits.push(resolve)) : true;
  }

  private expect(restart: Restart, limit: number): void {
    clearTimeout(restart.timer);
    restart.timer = setTimeout(() => this.end(restart, restart.stage === 'ordered'), limit);
    this.mark(restart.device, true);
  }

  private end(restart: Restart, isBack: boolean): void {
    const { device, stage, whoWaits } = restart;
    if (this.restarts.get(device.deviceId) !== restart) return;
    clearTimeout(restart.timer);
    this.restarts.delete(device.deviceId);
    if (stage === 'ordered') this.mark(device, false);
    else if (!isBack && !this.standInFor(device)) this.windows.deviceDettached(device.deviceId);
    for (const tell of whoWaits) tell(isBack);
  }

  private mark(device: DeviceAdapter, isRestarting: boolean): void {
    if (device.isRestarting === isRestarting) return;
    device.isRestarting = isRestarting;
    this.windows.deviceUpdated(device, false);
  }
}
