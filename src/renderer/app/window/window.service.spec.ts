/*
 * Drives the service through the fake bridge: messages are pushed in as the main process would
 * send them, and the confirmations sent back are compared. Most cases concern closing, where the
 * answers of several listeners become one boolean. The last test covers what the service learns
 * from window data.
 */
import { TestBed } from '@angular/core/testing';
import { EventsDescriptor, WindowMessagingEventType } from '@shared/events';
import { WindowType } from '@shared/models';
import { type FakeBridge, installBridge } from '../../testing/fake-bridge';
import { type CloseListener, WindowService } from './window.service';

const { RequestClose, ConfirmClose } = WindowMessagingEventType;

describe('WindowService', () => {
  let bridge: FakeBridge;
  let windows: WindowService;

  beforeEach(() => {
    bridge = installBridge();
    windows = TestBed.inject(WindowService);
  });

  const yes: CloseListener = () => true;
  const no: CloseListener = async () => false;
  // Stands for a clean-up that fails; the service logs it and counts it as a yes.
  const broken: CloseListener = () => Promise.reject(new Error('camera is gone'));

  // One refusal is enough wherever it stands, and a failure neither refuses nor hides a later
  // refusal.
  it.each([
    ['nobody objects', [], true],
    ['all agree', [yes, yes], true],
    ['the first objects', [no, yes], false],
    ['the last objects', [yes, no], false],
    ['a clean-up fails', [broken, yes], true],
    ['one objects after a failure', [broken, no], false],
  ])('answers a close request when %s', async (_case, listeners, shouldClose) => {
    for (const listener of listeners) windows.addCloseListener(listener);

    // The confirmation has to carry the same id, 7, which ties it to its request.
    bridge.push(RequestClose, 7);

    await vi.waitFor(() => expect(bridge.sentOn(ConfirmClose)).toEqual([[7, shouldClose]]));
  });

  it('tidies up nothing before the user agrees', async () => {
    const tidyUp = vi.fn(yes);
    windows.addCloseListener(tidyUp);
    // Added second but asked first, because listeners that ask the user go before all others. Its
    // refusal ends the round before tidyUp has its turn.
    windows.addCloseListener(no, { asksUser: true });
    bridge.push(RequestClose, 1);
    await vi.waitFor(() => expect(bridge.sentOn(ConfirmClose)).toEqual([[1, false]]));
    expect(tidyUp).not.toHaveBeenCalled();
  });

  it('waits as long as it takes for the user, but not for a device', async () => {
    vi.useFakeTimers();
    const silent: CloseListener = () => new Promise(() => undefined);
    const removeDevice = windows.addCloseListener(silent);
    bridge.push(RequestClose, 1);
    // Far beyond the 5000 ms a device is given, after which the window may close without its
    // answer.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(bridge.sentOn(ConfirmClose)).toEqual([[1, true]]);

    removeDevice();
    windows.addCloseListener(silent, { asksUser: true });
    bridge.push(RequestClose, 2);
    // After an hour of fake time the list still holds only the first confirmation: the second
    // request is waiting for the user.
    await vi.advanceTimersByTimeAsync(3_600_000);
    expect(bridge.sentOn(ConfirmClose)).toEqual([[1, true]]);
    vi.useRealTimers();
  });

  it('knows its window from the last message about it, and takes over its title', async () => {
    // Asked before any data has come, so the promise stays pending until the first update.
    const type = windows.getWindowsType();
    const data = { type: WindowType.Vidora, payload: { title: 'Video Settings - Vidora 50' }, children: [3] };
    const closed: string[] = [];
    windows.onChildWindowClosed(3).subscribe(() => closed.push('closed'));

    bridge.push(EventsDescriptor.WindowDataUpdate, data);
    expect([await type, document.title, closed]).toEqual([WindowType.Vidora, data.payload.title, []]);

    // A payload without a title leaves the document's title alone, and the missing child 3 now
    // counts as closed.
    bridge.push(EventsDescriptor.WindowDataUpdate, { ...data, payload: {}, children: [] });
    expect([document.title, closed]).toEqual([data.payload.title, ['closed']]);
  });
});
