/*
 * Tests the offline notice from the pushed message to the drawn text, and the two functions that
 * work out the state behind it. The notice tests run NetworkEffectsService, ConnectionService and
 * ToastComponent together on a fake bridge and a fake clock. Each test pushes a status, moves the
 * clock and reads the lines on the page. The second group needs no clock and checks tables of
 * inputs and results.
 */
import { TestBed } from '@angular/core/testing';
import { EventsDescriptor } from '@shared/events';
import { firstValueFrom } from 'rxjs';
import { type FakeBridge, installBridge } from '../../testing/fake-bridge';
import { ToastComponent } from '../controls/toasts/toast.component';
import { ConnectionService } from './connection.service';
import { connectionState } from './connection-state';
import { NetworkEffectsService } from './network-effects.service';

describe('The offline notice', () => {
  // The order matters: the clock is faked before any debounce starts, and the service is built
  // before a test pushes, because ConnectionService registers its listener in its constructor.
  const start = (isManaged: () => unknown = () => true) => {
    vi.useFakeTimers();
    const bridge = installBridge({ [EventsDescriptor.GetIsOndrixManaged]: isManaged });
    TestBed.inject(NetworkEffectsService);
    const host = TestBed.createComponent(ToastComponent);
    const notices = async (): Promise<string[]> => {
      // The notice component comes through a dynamic import, which the fake clock doesn't control,
      // so it is awaited separately.
      await vi.dynamicImportSettled();
      // The notice is drawn, asks its question, and is drawn again.
      for (let round = 0; round < 3; round++) {
        TestBed.tick();
        // Moving the clock by 0 ms lets promises settle without using up any of the times under
        // test.
        await vi.advanceTimersByTimeAsync(0);
      }
      return [...host.nativeElement.querySelectorAll('.line')].map(({ textContent }) => textContent.trim());
    };
    return { bridge, notices, page: host.nativeElement as HTMLElement };
  };
  const tell = (bridge: FakeBridge, isOnline: boolean, isValid = true) =>
    bridge.push(EventsDescriptor.OnlineStatus, isValid, isOnline, false);

  afterEach(() => {
    TestBed.resetTestingModule();
    vi.useRealTimers();
  });

  it('comes after a second without connection, and goes two seconds after the connection is back', async () => {
    const { bridge, notices } = start();
    tell(bridge, false);
    // 900 ms and then 100 ms make up the 1000 ms of the debounce, so the first look comes just
    // before its end and the second right at it.
    await vi.advanceTimersByTimeAsync(900);
    expect(await notices()).toEqual([]);
    await vi.advanceTimersByTimeAsync(100);
    expect(await notices()).toEqual(['Cannot connect to Morva Ondrix server']);

    tell(bridge, true);
    // No second has to pass here: the debounce only guards the opening, while an open notice
    // follows the status directly.
    expect(await notices()).toEqual(['Connected to Morva Ondrix server']);
    await vi.advanceTimersByTimeAsync(2000);
    expect(await notices()).toEqual([]);
  });

  // Both pauses end before the 2000 ms after which good news closes the notice. After 500 ms the
  // debounce hasn't yet let 'online' through, after 1500 ms it has; neither may lead to a second
  // notice.
  it.each([500, 1500])('stays, alone, when the connection is lost again after %i ms', async (pause) => {
    const { bridge, notices } = start();
    tell(bridge, false);
    await vi.advanceTimersByTimeAsync(1000);
    await notices();

    tell(bridge, true);
    await notices();
    await vi.advanceTimersByTimeAsync(pause);
    tell(bridge, false);
    await notices();
    // Long enough for a dismissal that wasn't cancelled to show, and for the debounced 'offline'
    // to ask for a notice again.
    await vi.advanceTimersByTimeAsync(5000);

    expect(await notices()).toEqual(['Cannot connect to Morva Ondrix server']);
  });

  it('keeps the focus when "Try again" goes, and gives it back to the page when it goes itself', async () => {
    const { bridge, notices, page } = start();
    const field = document.createElement('input');
    document.body.append(field, page);
    field.focus();
    tell(bridge, false);
    await vi.advanceTimersByTimeAsync(1000);
    await notices();

    const [icon, retry] = page.querySelectorAll('button');
    // Focusing one button after the other gives the focus history a place to return to inside the
    // notice.
    icon.focus();
    retry.focus();
    retry.click();
    // Reading the notices doesn't move the clock, so the 4000 ms of the retry are still running.
    expect(await notices()).toEqual(['Trying to reconnect to Morva Ondrix server']);
    expect(document.activeElement).toBe(icon);

    tell(bridge, true);
    await notices();
    await vi.advanceTimersByTimeAsync(2000);
    expect(await notices()).toEqual([]);
    expect(document.activeElement).toBe(field);
    field.remove();
  });

  it('takes an installation that cannot tell for a managed one', async () => {
    // The rejected answer is turned into "managed", so isStandalone becomes false. The full stop
    // at the end of the expected text matters: the standalone notice has the same words without
    // it.
    const { bridge, notices } = start(() => Promise.reject({ message: 'gone' }));
    tell(bridge, true, false);
    await vi.advanceTimersByTimeAsync(1000);

    expect(await notices()).toEqual(['Your version of Morva Pallex is no longer supported.']);
  });
});

describe('The connection', () => {
  it.each([
    [false, true, false, 'invalid-package'],
    [true, true, true, 'server-error'],
    [true, true, false, 'online'],
    [true, false, false, 'offline'],
  ])('package valid %s, online %s, server error %s: "%s"', async (isValid, isOnline, isError, expected) => {
    const bridge = installBridge();
    // The service has to exist before the push to hear it. Its subject replays the last status, so
    // reading it afterwards still works.
    const { onlineStatus } = TestBed.inject(ConnectionService);
    bridge.push(EventsDescriptor.OnlineStatus, isValid, isOnline, isError);

    expect(await firstValueFrom(onlineStatus)).toBe(expected);
  });

  it.each([
    ['offline', true, false, 'reconnecting'],
    ['online', true, false, 'online'],
    ['invalid-package', false, true, 'invalid-package_standalone'],
    ['invalid-package', false, false, 'invalid-package'],
    ['server-error', false, undefined, 'offline'],
  ] as const)('%s, retrying %s, standalone %s: %s', (status, isRetrying, isStandalone, expected) => {
    expect(connectionState({ status, isRetrying, isStandalone })).toBe(expected);
  });
});
