/*
 * Keeps the desktop's notices in a map from show() until close(), and turns them into plain views
 * for drawing. Showing and closing both emit an event and ask for a redraw. A press emits its own
 * event first and then closes the notice on the same path.
 */
import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import type { NoticeView } from '../scene';
import { ShellEvent } from './events';
import { imageOf } from './native-image';
import { record } from './record';
import { redraw } from './redraw';

const kept = 50;
const shown = new Map<number, Notification>();
let lastId = 0;

/** A notice on the desktop. Like a system's, it can be clicked as long as it is in the list of notices. */
export class Notification extends EventEmitter implements Pick<Electron.Notification, 'close' | 'show'> {
  private readonly number = ++lastId;
  readonly title: string;
  readonly body: string;
  readonly actions: Electron.NotificationAction[];

  constructor(private readonly options: Electron.NotificationConstructorOptions = {}) {
    super();
    this.title = options.title ?? '';
    this.body = options.body ?? '';
    this.actions = options.actions ?? [];
  }

  static isSupported = (): boolean => true;
  static find = (id: number): Notification | undefined => shown.get(id);
  static views = (): NoticeView[] => [...shown.values()].map((notice) => notice.view());

  show(): void {
    shown.set(this.number, this);
    // A map iterates in the order of insertion, so the first value is the oldest: with 50 notices
    // listed, a 51st closes the first.
    if (shown.size > kept) shown.values().next().value?.close();
    const { title, body, silent = false } = this.options;
    record('notification', { title, body, silent });
    this.emit('show', new ShellEvent());
    redraw();
  }

  close(): void {
    // A notice that isn't listed, because it was closed before or never shown, emits nothing.
    if (!shown.delete(this.number)) return;
    this.emit('close', new ShellEvent());
    redraw();
  }

  press(action?: number): void {
    // The first action has index 0, so only undefined may count as a click on the notice itself.
    if (action === undefined) this.emit('click', new ShellEvent());
    else this.emit('action', new ShellEvent(), action);
    this.close();
  }

  private view(): NoticeView {
    const { icon } = this.options;
    return {
      id: this.number,
      title: this.title,
      body: this.body,
      image: icon ? imageOf(icon).toDataURL() : undefined,
      actions: this.actions.map(({ text }) => text ?? ''),
    };
  }
}
