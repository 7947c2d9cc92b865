import { EventEmitter } from 'node:events';
import type { Clock } from './clock';

/** How long a device thinks about an ordinary call. */
const ANSWER_MS = 4;

/** What shall go wrong with the next call of a name. */
export type Trouble = { fail: unknown } | { stall: true } | { delay: number };

/** The connection between the program and something that is plugged in; it ends when that is pulled out. */
export class Link {
  readonly events = new EventEmitter();
  private readonly troubles = new Map<string, Trouble>();
  private readonly waiting = new Set<(failure: unknown) => void>();
  private ended = false;

  /** @param isGone makes what a call fails with once the connection has ended */
  constructor(
    private readonly clock: Clock,
    private readonly isGone: () => unknown,
  ) {}

  trouble(call: string, trouble: Trouble): void {
    this.troubles.set(call, trouble);
  }

  async call(name: string, work: () => unknown): Promise<unknown> {
    // A copy: the program may change what it got, the device's own state stays as it is.
    return structuredClone(await this.untilEnd(() => this.answer(name, work)));
  }

  end(): void {
    this.ended = true;
    for (const refuse of this.waiting) refuse(this.isGone());
    this.events.removeAllListeners();
  }

  private async answer(name: string, work: () => unknown): Promise<unknown> {
    const trouble = this.troubles.get(name);
    this.troubles.delete(name);
    if (trouble && 'stall' in trouble) return new Promise(() => {});
    await this.clock.wait(ANSWER_MS);
    if (trouble && 'delay' in trouble) await this.clock.waitInRealTime(trouble.delay);
    if (trouble && 'fail' in trouble) throw trouble.fail;
    return this.ended ? undefined : work(); // After the end the caller has its failure already.
  }

  private untilEnd<T>(work: () => Promise<T>): Promise<T> {
    return new Promise<T>((resolve, reject) => {
      if (this.ended) return reject(this.isGone());
      this.waiting.add(reject);
      void work()
        .then(resolve, reject)
        .finally(() => this.waiting.delete(reject));
    });
  }
}
