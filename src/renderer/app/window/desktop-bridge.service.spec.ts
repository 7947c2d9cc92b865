import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { BrowserWindowEvents, EventsDescriptor, LoggingEvents } from '@shared/events';
import { OS } from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { DesktopBridgeService } from './desktop-bridge.service';

/* eslint-disable no-console */
describe('DesktopBridgeService', () => {
  const consoleError = console.error;
  afterEach(() => (console.error = consoleError));

  it.each([
    [false, true, false, 'invalid-package'],
    [true, true, true, 'server-error'],
    [true, true, false, 'online'],
    [true, false, false, 'offline'],
  ])('package valid %s, online %s, server error %s: "%s"', (isValid, isOnline, isError, expected) => {
    const bridge = installBridge();
    const desktop = TestBed.inject(DesktopBridgeService);
    bridge.push(EventsDescriptor.OnlineStatus, isValid, isOnline, isError);

    let status: string | undefined;
    desktop.onlineStatus.subscribe((latest) => (status = latest));
    expect(status).toBe(expected);
  });

  it('follows a page context that arrives while the page starts', () => {
    const bridge = installBridge();
    TestBed.inject(DesktopBridgeService);
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);

    bridge.push(EventsDescriptor.ShowSettingsPage);

    expect(navigate).toHaveBeenCalledWith('/settings');
  });

  it('learns what it can when one of its questions fails', async () => {
    const bridge = installBridge();
    bridge.platform.getPaths = () => Promise.reject(new Error('no paths'));
    const desktop = TestBed.inject(DesktopBridgeService);

    await vi.waitFor(() => expect(desktop.os).toBe(OS.Windows));
    expect(desktop.getSdkResourcePath()).toBe('');
  });

  it('passes console errors on to the log, whatever they hold', () => {
    const written = (console.error = vi.fn());
    const bridge = installBridge();
    TestBed.inject(DesktopBridgeService);
    const unsendable = { retry: () => undefined };

    console.error('Lost', new Error('the device'), unsendable);

    expect(written).toHaveBeenCalledWith('Lost', expect.any(Error), unsendable);
    expect(JSON.stringify(bridge.sentOn(LoggingEvents.LogError))).toMatch(
      /Lost.*the device.*isDashboardMode/,
    );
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

    await vi.waitFor(() => expect(bridge.sentOn(BrowserWindowEvents.WindowSetFullScreen)).toEqual([[false]]));
  });
});
