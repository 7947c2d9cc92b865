import { enumAPIReturnCode } from './vocabulary';
import { EventEmitter } from 'node:events';
import type { SimulatedDevice } from './device';
import { Refusal } from './refusal';

/** How long a device thinks about an ordinary call. */
const ANSWER_MS = 4;

const isQuestion = (call: string) => /^(is|get)/.test(call);

/** What shall go wrong with the next call of a name. */
export type Trouble = { fail: enumAPIReturnCode } | { stall: true } | { delay: number };

/** The connection between the program and an attached device; it ends with the detach. */
export class Link {
  readonly events = new EventEmitter();
  private readonly troubles = new Map<string, Trouble>();
  private readonly waiting = new Set<(refusal: Refusal) => void>();
  private ended = false;

  /** @param parent the dongle through which the device is reached */
  constructor(
    readonly device: SimulatedDevice,
    readonly parent?: SimulatedDevice,
  ) {}

  trouble(call: string, trouble: Trouble): void {
    this.troubles.set(call, trouble);
  }

  async call(name: string, work: () => unknown): Promise<unknown> {
    try {
      // A copy: the program may change what it got, the device's own state stays as it is.
      return structuredClone(await this.untilDetach(() => this.answer(name, work)));
    } catch (error) {
      throw error instanceof Refusal ? error.toFailure(name) : error;
    }
  }

  end(): void {
    this.ended = true;
    for (const refuse of this.waiting) refuse(new Refusal(enumAPIReturnCode.Device_NotConnected));
    this.events.removeAllListeners();
  }

  private async answer(name: string, work: () => unknown): Promise<unknown> {
    const trouble = this.troubles.get(name);
    this.troubles.delete(name);
    if (trouble && 'stall' in trouble) return new Promise(() => {});
    await this.device.clock.wait(ANSWER_MS);
    if (trouble && 'delay' in trouble) await this.device.clock.waitInRealTime(trouble.delay);
    if (trouble && 'fail' in trouble) throw new Refusal(trouble.fail);
    if (this.ended) return undefined; // The caller has its refusal already.
    try {
      return await work();
    } finally {
      if (!isQuestion(name)) this.device.keep();
    }
  }

  private untilDetach<T>(work: () => Promise<T>): Promise<T> {
    return new Promise<T>((resolve, reject) => {
      if (this.ended) return reject(new Refusal(enumAPIReturnCode.Device_NotConnected));
      this.waiting.add(reject);
      void work()
        .then(resolve, reject)
        .finally(() => this.waiting.delete(reject));
    });
  }
}
