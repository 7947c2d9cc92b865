import { TestBed } from '@angular/core/testing';
import { ScheduledFirmwareEvents } from '@shared/events';
import { DeviceFirmwareUpdateState as State, type SerializedDevice } from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { UpdatesService } from './updates.service';

const headset = { deviceId: '1', isInFirmwareUpdateMode: false } as SerializedDevice;
const sameInUpdateMode = { deviceId: '2', isInFirmwareUpdateMode: true } as SerializedDevice;

it('offers no recovery of a device that is being updated, until it has had time to restart', async () => {
  const bridge = installBridge({ [ScheduledFirmwareEvents.LoadState]: () => ({ type: State.None }) });
  const updates = TestBed.inject(UpdatesService);
  await new Promise((resolve) => setTimeout(resolve));
  vi.useFakeTimers();
  expect(updates.offerFor(sameInUpdateMode)?.text).toBe('Recover now');

  bridge.push(ScheduledFirmwareEvents.UpdatedState, { type: State.Downloading, deviceId: '1' });
  expect(updates.isBeingUpdated(headset)).toBe(true);
  expect(updates.offerFor(sameInUpdateMode)).toBeUndefined();

  bridge.push(ScheduledFirmwareEvents.UpdatedState, { type: State.FinishedWithNoAction, deviceId: '1' });
  expect(updates.isBeingUpdated(headset)).toBe(false);
  expect(updates.offerFor(sameInUpdateMode)).toBeUndefined();

  vi.advanceTimersByTime(15_000);
  expect(updates.offerFor(sameInUpdateMode)?.text).toBe('Recover now');
  vi.useRealTimers();
});
