import { Injectable, inject, signal } from '@angular/core';
import { BrowserWindowEvents } from '@shared/events';
import { IpcWrapperService } from './channels/ipc-wrapper.service';

/** While something must not be interrupted, the program can't be quit by the way and leaves the user alone. */
@Injectable({ providedIn: 'root' })
export class CriticalStateService {
  private readonly ipc = inject(IpcWrapperService);
  private holders = 0;
  private readonly state = signal(false);
  /** Whoever holds it; only the dashboard's window is told. */
  readonly isOn = this.state.asReadonly();

  constructor() {
    this.ipc.on(BrowserWindowEvents.SetCriticalState, (isOn) => this.state.set(isOn));
  }

  /** Lasts until the work has settled, also when it fails. */
  async during<Result>(work: () => Promise<Result>): Promise<Result> {
    if (++this.holders === 1) this.ipc.send(BrowserWindowEvents.SetCriticalState, true);
    try {
      return await work();
    } finally {
      if (--this.holders === 0) this.ipc.send(BrowserWindowEvents.SetCriticalState, false);
    }
  }
}
