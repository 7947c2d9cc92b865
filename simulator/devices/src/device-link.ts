/*
 * Gives each call on an attached device its two ends: a refusal turns into a plain failure naming
 * the call, and a call that isn't a question has the device's state written down afterwards.
 */
import { Link } from '../../kit/link';
import type { SimulatedDevice } from './device';
import { Refusal } from './refusal';
import { enumAPIReturnCode } from './vocabulary';

const isQuestion = (call: string) => /^(is|get)/.test(call);

/** The way to an attached device. */
export class DeviceLink extends Link {
  /** @param parent the dongle through which the device is reached */
  constructor(
    readonly device: SimulatedDevice,
    readonly parent?: SimulatedDevice,
  ) {
    super(device.clock, () => new Refusal(enumAPIReturnCode.Device_NotConnected));
  }

  override async call(name: string, work: () => unknown): Promise<unknown> {
    try {
      return await super.call(name, () => (isQuestion(name) ? work() : this.order(work)));
    } catch (error) {
      throw error instanceof Refusal ? error.toFailure(name) : error;
    }
  }

  private async order(work: () => unknown): Promise<unknown> {
    try {
      return await work();
    } finally {
      // Also when the work throws, since it may have changed the state before that.
      this.device.keep();
    }
  }
}
