import { type AuthorizedAnalyticsApi } from '@shared/models';

/** The most records that wait for a collector that doesn't answer. */
const MAX_LENGTH = 500;

interface Rules<Event> {
  /** Below the collector's address. */
  readonly path: AuthorizedAnalyticsApi;
  /** How much the user's administrator must allow. */
  readonly needsFullLevel?: boolean;
  /** While a record waits, others with its key tell nothing new. */
  keyOf?(event: Event): string;
}

/** Records of one kind that wait for the collector, oldest first. */
export class EventQueue<Event extends object = object> {
  private waiting: readonly Event[] = [];
  private lastFlush = Promise.resolve();

  constructor(readonly rules: Rules<Event>) {}

  push(events: readonly Event[]): void {
    const all = [...this.waiting, ...events];
    this.waiting = this.rules.keyOf ? distinct(all, this.rules.keyOf) : all;
  }

  /** Lets go of the oldest records where there are too many, and tells of how many. */
  trim(): number {
    const tooMany = Math.max(0, this.waiting.length - MAX_LENGTH);
    this.waiting = this.waiting.slice(tooMany);
    return tooMany;
  }

  /**
   * Hands over all that waits; `post` tells whether the records may go. One flush at a time: the next one finds only
   * what the one before has left.
   */
  flush(post: (batch: readonly Event[]) => Promise<boolean>): Promise<void> {
    const flush = this.lastFlush.then(async () => {
      const batch = this.waiting;
      if (batch.length === 0 || !(await post(batch))) return;
      const done = new Set(batch);
      this.waiting = this.waiting.filter((event) => !done.has(event)); // others came meanwhile
    });
    this.lastFlush = flush.catch(() => undefined);
    return flush;
  }
}

function distinct<Event>(events: readonly Event[], keyOf: (event: Event) => string): Event[] {
  const byKey = new Map<string, Event>();
  for (const event of events) if (!byKey.has(keyOf(event))) byKey.set(keyOf(event), event);
  return [...byKey.values()];
}
