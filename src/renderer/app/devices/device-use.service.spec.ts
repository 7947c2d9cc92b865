/*
 * Follows one device through begin, idling, return and end on a fake clock, and compares the
 * `UseDevice` messages sent on the way.
 */
import { TestBed } from '@angular/core/testing';
import { EventsDescriptorDevice } from '@shared/events';
import { installBridge } from '../../testing/fake-bridge';
import { DeviceUseService } from './device-use.service';

const MINUTE = 60_000;

it('keeps a device for its user, but not for one who has left the window for an hour', () => {
  vi.useFakeTimers();
  const bridge = installBridge({});
  const uses = TestBed.inject(DeviceUseService);
  const told = () => bridge.sentOn(EventsDescriptorDevice.UseDevice);
  uses.begin('7');
  vi.advanceTimersByTime(50 * MINUTE);
  // Restarts the hour after 50 minutes. At 100 minutes only 50 have passed since the key press, so
  // the device is still held; at 110 the hour is full and it is released.
  document.body.dispatchEvent(new Event('keydown', { bubbles: true }));
  vi.advanceTimersByTime(50 * MINUTE);
  expect(told()).toEqual([['7', true]]);
  vi.advanceTimersByTime(10 * MINUTE);
  expect(told().at(-1)).toEqual(['7', false]);
  document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  expect(told().at(-1)).toEqual(['7', true]);
  uses.end('7');
  expect(told().at(-1)).toEqual(['7', false]);
  // True, false, true, false: the key press at 50 minutes changed nothing and so sent no message
  // of its own.
  expect(told()).toHaveLength(4);
  vi.useRealTimers();
});
