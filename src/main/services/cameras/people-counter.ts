import { type Clock } from '../../helpers/time';

/** Collects what one camera counts and reports the median, at most once in an interval. */
export class PeopleCounter {
  private samples: number[] = [];
  private endRest?: () => void;

  constructor(
    private readonly clock: Clock,
    private readonly intervalMs: number,
    /** Gets nothing when the camera could not tell. */
    private readonly report: (median: number | undefined) => void,
  ) {}

  add(count: number | undefined): void {
    if (count !== undefined) this.samples.push(count);
    if (this.endRest) return;
    this.endRest = this.clock.after(this.intervalMs, () => (this.endRest = undefined));
    const median = medianOf(this.samples);
    this.samples = [];
    this.report(median);
  }

  stop(): void {
    this.endRest?.();
  }
}

function medianOf(samples: readonly number[]): number | undefined {
  const sorted = samples.toSorted((one, other) => one - other);
  const middle = sorted.length / 2;
  const median = Number.isInteger(middle)
    ? (sorted[middle - 1] + sorted[middle]) / 2
    : sorted[Math.floor(middle)];
  return sorted.length ? Math.round(median) : undefined;
}
