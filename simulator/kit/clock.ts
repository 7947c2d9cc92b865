import { setImmediate } from 'node:timers/promises';

/** The time of the simulated world. Its timers don't keep the process alive, and all end with it. */
export class Clock {
  private readonly once = new Set<NodeJS.Timeout>();
  private readonly repeating = new Set<NodeJS.Timeout>();

  /** @param pace 1 is as slow as real devices, 0 lets everything happen at once */
  constructor(public pace: number) {}

  async wait(ms: number): Promise<void> {
    if (ms * this.pace > 0) await this.waitInRealTime(ms * this.pace);
  }

  async waitInRealTime(ms: number): Promise<void> {
    await new Promise<void>((resolve) => this.start(ms, resolve));
  }

  /** Returns the way to call it off. */
  later(ms: number, work: () => void): () => void {
    return this.start(ms * this.pace, work);
  }

  /** In real time whatever the pace, so that a fast test isn't flooded. */
  every(ms: number, work: () => void): () => void {
    return own(setInterval(work, ms), this.repeating);
  }

  /** Resolves when everything that was going to happen has happened. */
  async idle(): Promise<void> {
    do await setImmediate();
    while (this.once.size > 0);
  }

  stop(): void {
    for (const timer of [...this.once, ...this.repeating]) clearTimeout(timer);
    this.once.clear();
    this.repeating.clear();
  }

  private start(ms: number, work: () => void): () => void {
    const timer = setTimeout(() => {
      this.once.delete(timer);
      work();
    }, ms);
    return own(timer, this.once);
  }
}

function own(timer: NodeJS.Timeout, timers: Set<NodeJS.Timeout>): () => void {
  timers.add(timer.unref());
  return () => {
    clearTimeout(timer);
    timers.delete(timer);
  };
}
