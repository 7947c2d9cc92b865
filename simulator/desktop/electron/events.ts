import type { EventEmitter } from 'node:events';

export class ShellEvent {
  defaultPrevented = false;

  preventDefault(): void {
    this.defaultPrevented = true;
  }
}

/** Raises an event that a listener may cancel; tells whether it may go on. */
export function permits(emitter: EventEmitter, name: string, ...args: unknown[]): boolean {
  const event = new ShellEvent();
  emitter.emit(name, event, ...args);
  return !event.defaultPrevented;
}
