import { type ChannelListener } from '@shared/contract/app-bridge';

type Listener = (...args: unknown[]) => void;

interface Registration {
  readonly id: number;
  readonly listener: Listener;
  readonly once: boolean;
}

/** What the page listens to. */
export class PageListeners {
  private readonly registrations = new Map<string, Registration[]>();
  private readonly stopFollowing = new Map<string, () => void>();

  /**
   * @param identify tells whether two functions are the same one for the page
   * @param follow begins to pass on the messages of a channel, and returns the way to stop
   */
  constructor(
    private readonly identify: (listener: ChannelListener) => number,
    private readonly follow: (channel: string, raise: Listener) => () => void,
  ) {}

  add(channel: string, listener: ChannelListener, once = false): void {
    const registration = { id: this.identify(listener), listener: listener as Listener, once };
    this.set(channel, [...this.on(channel), registration]);
  }

  /** Takes back the latest registration of the listener. */
  remove(channel: string, listener: ChannelListener): void {
    const id = this.identify(listener);
    const position = this.on(channel).findLastIndex((registration) => registration.id === id);
    if (position >= 0) this.set(channel, this.on(channel).toSpliced(position, 1));
  }

  raise(channel: string, args: unknown[]): void {
    const called = this.on(channel);
    this.set(
      channel,
      called.filter(({ once }) => !once),
    );
    for (const { listener } of called) {
      try {
        listener(...args);
      } catch (error) {
        reportError(error); // the others still want to know
      }
    }
  }

  private on(channel: string): Registration[] {
    return this.registrations.get(channel) ?? [];
  }

  private set(channel: string, registrations: Registration[]): void {
    this.registrations.set(channel, registrations);
    if (registrations.length === 0) {
      this.stopFollowing.get(channel)?.();
      this.stopFollowing.delete(channel);
    } else if (!this.stopFollowing.has(channel)) {
      const stop = this.follow(channel, (...args) => this.raise(channel, [undefined, ...args]));
      this.stopFollowing.set(channel, stop);
    }
  }
}
