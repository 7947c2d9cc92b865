/*
 * Runs the updates service against a fake bridge that answers its requests and pushes events as
 * the service process would. The tests follow three things over time: when a device in update mode
 * may be recovered, how long a check counts as under way, and when an update brings its page to
 * the front. The bridge is installed before the service is injected, because the constructor
 * already sends requests.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import {
  EventsDescriptor,
  EventsDescriptorDevice,
  ScheduledFirmwareEvents,
  UpdatesEvents,
} from '@shared/events';
import {
  DeviceFirmwareUpdateState as State,
  type MorvaAppUpdateStatus,
  type SerializedDevice,
  type WindowData,
  WindowType,
} from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { DeviceUseService } from '../devices/device-use.service';
import { UpdatesService } from './updates.service';

const headset = { deviceId: '1', isInFirmwareUpdateMode: false } as SerializedDevice;
/**
 * The same headset under another id, so a comparison of ids can't recognise it.
 */
const sameInUpdateMode = { deviceId: '2', isInFirmwareUpdateMode: true } as SerializedDevice;

it('offers no recovery of a device that is being updated, until it has had time to restart', async () => {
  const bridge = installBridge({ [ScheduledFirmwareEvents.LoadState]: () => ({ type: State.None }) });
  const updates = TestBed.inject(UpdatesService);
  // Lets the answer to `LoadState` arrive first; coming later, it would overwrite the pushed state
  // with `None`.
  await new Promise((resolve) => setTimeout(resolve));
  // Faked only now, as the wait above needs a real timer, but before the end of the update starts
  // the restart timer.
  vi.useFakeTimers();
  expect(updates.offerFor(sameInUpdateMode)?.text).toBe('Recover now');

  bridge.push(ScheduledFirmwareEvents.UpdatedState, { type: State.Downloading, deviceId: '1' });
  expect(updates.isBeingUpdated(headset)).toBe(true);
  expect(updates.offerFor(sameInUpdateMode)).toBeUndefined();

  bridge.push(ScheduledFirmwareEvents.UpdatedState, { type: State.FinishedWithNoAction, deviceId: '1' });
  expect(updates.isBeingUpdated(headset)).toBe(false);
  // The update is over, yet the restart time still holds the offer back.
  expect(updates.offerFor(sameInUpdateMode)).toBeUndefined();

  vi.advanceTimersByTime(15_000);
  expect(updates.offerFor(sameInUpdateMode)?.text).toBe('Recover now');
  vi.useRealTimers();
});

it('goes on "checking" until the check ends, whatever is told of devices meanwhile', async () => {
  // Handed out by the request below, so that the test decides when the check ends.
  let end!: () => void;
  const bridge = installBridge({
    [UpdatesEvents.CheckCloudForUpdate]: () => new Promise<void>((resolve) => (end = resolve)),
  });
  const updates = TestBed.inject(UpdatesService);
  const appUpdateStatus = {} as MorvaAppUpdateStatus;
  const tell = () =>
    bridge.push(EventsDescriptorDevice.UpdateDataRefresh, { devices: [], updatesCount: 0, appUpdateStatus });
  // Nothing is known yet, which counts as checking even with no check begun here.
  expect(updates.isCheckingForUpdate()).toBe(true);
  tell();
  expect(updates.isCheckingForUpdate()).toBe(false);

  const check = updates.checkCloudForUpdate();
  // This ended the checking above; now the running check is still counted.
  tell();
  expect(updates.isCheckingForUpdate()).toBe(true);
  end();
  await check;
  expect(updates.isCheckingForUpdate()).toBe(false);
});

it('shows each step of an update to whoever has left its page, or once they are no longer busy with a device', async () => {
  const bridge = installBridge({
    [ScheduledFirmwareEvents.LoadState]: () => ({ type: State.None }),
  });
  const routes = ['updates', 'help'].map((path) => ({ path, children: [] }));
  TestBed.configureTestingModule({ providers: [provideRouter(routes)] });
  const router = TestBed.inject(Router);
  TestBed.inject(UpdatesService);
  // Only the main window follows updates to their page.
  bridge.push(EventsDescriptor.WindowDataUpdate, { type: WindowType.Main } as WindowData);
  // Starts from another page each time, so the returned address tells whether this state caused a
  // navigation. The tick runs the effect, the timeout lets the router finish.
  const reach = async (type: State, progress?: number) => {
    await router.navigateByUrl('/help');
    bridge.push(ScheduledFirmwareEvents.UpdatedState, { type, progress });
    TestBed.tick();
    await new Promise((resolve) => setTimeout(resolve));
    return router.url;
  };

  expect(await reach(State.Preparing)).toBe('/updates');
  expect(await reach(State.Progress, 1)).toBe('/updates');
  // Only the progress differs, not the type, so the user may stay where they went.
  expect(await reach(State.Progress, 2)).toBe('/help');

  const uses = TestBed.inject(DeviceUseService);
  uses.begin('7');
  expect(await reach(State.Starting)).toBe('/help');
  uses.end('7');
  // The step is still `Starting`; the end of the use alone makes the effect run again.
  TestBed.tick();
  await vi.waitFor(() => expect(router.url).toBe('/updates'));
});
