/*
 * Runs the service against a fake bridge and checks what it sends over the channels. Injecting the
 * service is what starts it, because its constructor hooks the console and the keyboard, so each
 * test installs the bridge first. The console hook replaces a global function, which is why the
 * original is kept and put back after each test.
 */
import { TestBed } from '@angular/core/testing';
import { BrowserWindowEvents, LoggingEvents } from '@shared/events';
import { installBridge } from '../../testing/fake-bridge';
import { DesktopBridgeService } from './desktop-bridge.service';

/* eslint-disable no-console */
describe('DesktopBridgeService', () => {
  const consoleError = console.error;
  afterEach(() => (console.error = consoleError));

  it('passes console errors on to the log, whatever they hold', () => {
    const written = (console.error = vi.fn());
    const bridge = installBridge();
    TestBed.inject(DesktopBridgeService);
    // A function can't be cloned, so this object makes the log fall back to its text instead of
    // losing the whole line.
    const unsendable = { retry: () => undefined };

    console.error('Lost', new Error('the device'), unsendable);

    expect(written).toHaveBeenCalledWith('Lost', expect.any(Error), unsendable);
    expect(JSON.stringify(bridge.sentOn(LoggingEvents.LogError))).toMatch(/Lost.*the device.*page: /);
  });

  it('leaves full screen on Escape only when the window is in it', async () => {
    const answers = { [BrowserWindowEvents.WindowIsFullScreen]: () => isFull };
    let isFull = false;
    const bridge = installBridge(answers);
    TestBed.inject(DesktopBridgeService);
    const escape = () => document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));

    escape();
    await Promise.resolve();
    isFull = true;
    escape();

    // Exactly one entry: the Escape pressed while isFull was still false must add nothing.
    await vi.waitFor(() => expect(bridge.sentOn(BrowserWindowEvents.WindowSetFullScreen)).toEqual([[false]]));
  });

  it('opens the page of a double-clicked link once', () => {
    const bridge = installBridge();
    const desktop = TestBed.inject(DesktopBridgeService);
    for (const page of ['rating', 'rating', 'help']) desktop.openExternalLink(page);
    expect(bridge.sentOn(BrowserWindowEvents.OpenExternalLink)).toEqual([['rating'], ['help']]);
  });
});
