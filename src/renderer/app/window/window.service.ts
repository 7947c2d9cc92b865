import { DOCUMENT, Injectable, inject } from '@angular/core';
import {
  BrowserWindowEvents,
  EventsDescriptor,
  FileServiceEvents,
  WindowMessagingEventType,
} from '@shared/events';
import {
  type SpecialDirectoryType,
  type WindowData,
  type WindowQuery,
  type WindowType,
} from '@shared/models';
import { type Observable, ReplaySubject, filter, firstValueFrom, map } from 'rxjs';
import { IpcWrapperService } from './channels/ipc-wrapper.service';
import { failAfter } from './channels/fail-after';
import { LoggingService } from './logging.service';

/** Answers whether the window may close; what has to be tidied up first is done before it answers. */
export type CloseListener = () => boolean | Promise<boolean>;

export interface CloseListenerOptions {
  /** The user is being asked: wait as long as it takes. */
  asksUser?: boolean;
}

/** A device that doesn't answer can't hold the window open longer than this. */
const TIDY_UP_LIMIT_MS = 5000;

/** This window as its page sees it, and the windows that a page may open, close and write to. */
@Injectable({ providedIn: 'root' })
export class WindowService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly document = inject(DOCUMENT);
  private readonly data$ = new ReplaySubject<WindowData>(1);
  private closeListeners: { mayClose: CloseListener; options: CloseListenerOptions }[] = [];

  data?: WindowData;
  readonly windowDataUpdates: Observable<WindowData> = this.data$;

  constructor() {
    this.ipc.on(EventsDescriptor.WindowDataUpdate, (data) => this.take(data));
    this.ipc.on(WindowMessagingEventType.RequestClose, (requestId) => void this.answerClose(requestId));
  }

  get parentId(): number | undefined {
    return this.data?.parentId;
  }

  get<Key extends keyof WindowData>(key: Key): WindowData[Key] | undefined {
    return this.data?.[key];
  }

  async getWindowsType(): Promise<WindowType> {
    return (await firstValueFrom(this.data$)).type;
  }

  async getPayloadAsync<Payload = Record<string, unknown>>(): Promise<Payload> {
    return (await firstValueFrom(this.data$)).payload as Payload;
  }

  onChildWindowClosed(childId: number): Observable<void> {
    return this.data$.pipe(
      filter(({ children }) => !children.includes(childId)),
      map(() => undefined),
    );
  }

  /** Returns the way to take the listener off again. */
  addCloseListener(mayClose: CloseListener, options: CloseListenerOptions = {}): () => void {
    const entry = { mayClose, options };
    this.closeListeners.push(entry);
    return () => {
      this.closeListeners = this.closeListeners.filter((other) => other !== entry);
    };
  }

  openWindow(
    type: WindowType,
    showIfExists = false,
    asChild = false,
    payload?: Record<string, unknown>,
  ): Promise<number> {
    return this.ipc.invoke(EventsDescriptor.OpenWindow, type, showIfExists, asChild, undefined, payload);
  }

  /** Without an id: this window. The same goes for `hideWindow` and `showWindow`. */
  closeWindow(id?: number): void {
    this.ipc.send(EventsDescriptor.CloseWindow, id);
  }

  hideWindow(id?: number): void {
    this.ipc.send(EventsDescriptor.HideWindow, id);
  }

  showWindow(id?: number): void {
    this.ipc.send(EventsDescriptor.ShowWindow, id);
  }

  queryWindows(query: WindowQuery): Promise<number[]> {
    return this.ipc.invoke(EventsDescriptor.QueryWindows, query);
  }

  async showWindows(query: WindowQuery): Promise<void> {
    for (const id of await this.queryWindows(query)) this.showWindow(id);
  }

  async hideWindows(query: WindowQuery): Promise<void> {
    for (const id of await this.queryWindows(query)) this.hideWindow(id);
  }

  async closeFocusedWindow(): Promise<void> {
    await this.ipc.invoke(BrowserWindowEvents.CloseFocusedWindow);
  }

  async messageWindow(windowId: number, args: Record<string, unknown>): Promise<void> {
    await this.ipc.invoke(WindowMessagingEventType.MessageWindowById, { windowId, args });
  }

  messageParentWindow(args: Record<string, unknown>): void {
    this.ipc.send(WindowMessagingEventType.MessageParentWindow, args);
  }

  async writeToFile(filePath: string, data: string): Promise<void> {
    await this.ipc.invoke(FileServiceEvents.WriteToFile, { filePath, data });
  }

  getSpecialDirectory(specialDirectoryName: SpecialDirectoryType, fileName: string): Promise<string> {
    return this.ipc.invoke(FileServiceEvents.GetSpecialDirectory, { specialDirectoryName, fileName });
  }

  private take(data: WindowData): void {
    this.data = data;
    this.data$.next(data);
    this.applyTitle();
  }

  private applyTitle(): void {
    const title = this.data?.payload?.['title'];
    if (typeof title === 'string' && title && title !== this.document.title) this.document.title = title;
  }

  private async answerClose(requestId: number): Promise<void> {
    this.ipc.send(WindowMessagingEventType.ConfirmClose, requestId, await this.mayClose());
  }

  /** Listeners are asked in turn; the first "no" keeps the window open. Nothing is tidied up before the user agrees. */
  private async mayClose(): Promise<boolean> {
    const asking = this.closeListeners.filter(({ options }) => options.asksUser);
    const others = this.closeListeners.filter(({ options }) => !options.asksUser);
    for (const listener of [...asking, ...others]) if (!(await this.askListener(listener))) return false;
    return true;
  }

  private async askListener({ mayClose, options }: (typeof this.closeListeners)[number]): Promise<boolean> {
    try {
      const limit = options.asksUser ? Infinity : TIDY_UP_LIMIT_MS;
      return await failAfter(limit, 'close', Promise.resolve(mayClose()));
    } catch (error) {
      // A window that can't be closed helps nobody.
      this.log.error('window.service', 'A close listener failed', error);
      return true;
    }
  }
}
