import { type Clock } from '../../src/main/helpers/time';

/** A clock that stands still until a test lets time pass. */
export class TestClock implements Clock {
  private readonly timers = new Set<{ at: number; work: () => void }>();

  constructor(private time = Date.parse('2026-11-20T10:00:00')) {}

  now(): number {
    return this.time;
  }

  after(milliseconds: number, work: () => void): () => void {
    const timer = { at: this.time + milliseconds, work };
    this.timers.add(timer);
    return () => this.timers.delete(timer);
  }

  /** Runs what is due on the way, in order, each after the one before has had its say. */
  async pass(milliseconds: number): Promise<void> {
    const end = this.time + milliseconds;
    for (;;) {
      await new Promise((resolve) => setImmediate(resolve));
      const [next] = [...this.timers].filter(({ at }) => at <= end).sort((a, b) => a.at - b.at);
      if (!next) break;
      this.timers.delete(next);
      this.time = Math.max(this.time, next.at);
      next.work();
    }
    this.time = end;
  }
}
