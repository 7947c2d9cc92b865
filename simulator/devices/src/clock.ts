/** The time of the simulated world. Its timers don't keep the process alive, and all end with it. */
export class Clock {
  private readonly timers = new Set<NodeJS.Timeout>();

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
    const timer = setInterval(work, ms);
    return this.own(timer);
  }

  stop(): void {
    for (const timer of this.timers) clearTimeout(timer);
    this.timers.clear();
  }

  private start(ms: number, work: () => void): () => void {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      work();
    }, ms);
    return this.own(timer);
  }

  private own(timer: NodeJS.Timeout): () => void {
    this.timers.add(timer.unref());
    return () => {
      clearTimeout(timer);
      this.timers.delete(timer);
    };
  }
}
