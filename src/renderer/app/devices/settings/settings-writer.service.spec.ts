/*
 * Checks what `SettingsWriterService` returns, which toasts it sends and which dialogs it leaves
 * open, for each way a device may answer a write or a reset. `start` fakes the device: `answer`
 * serves both requests, and `isBack` says whether it returned from a restart. Time is faked, so
 * waits for a silent or restarting device pass only when a test advances the clock.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceManagementEvents, EventsDescriptor, EventsDescriptorDevice } from '@shared/events';
import { type SerializedDevice, enumAPIReturnCode } from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { QuestionsService } from '../../controls/dialogs/questions.service';
import { ToastService } from '../../controls/toasts/toast.service';
import { SettingsWriterService } from './settings-writer.service';

const code = enumAPIReturnCode;
const device = { deviceId: '1', isVideoSupported: false } as SerializedDevice;

describe('Writing settings', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  function start(answer: () => unknown, isBack: unknown = true) {
    const bridge = installBridge({
      [EventsDescriptor.RequestConnectedDevices]: () => [],
      // Awaiting inside matters: a promise that never settles then holds back the whole reply
      // instead of arriving inside an array.
      [EventsDescriptorDevice.SetDeviceSettings]: async () => [await answer()],
      [DeviceManagementEvents.RestoreDeviceSettings]: answer,
      // May be a promise, which leaves the restart open until the test settles it.
      [EventsDescriptorDevice.IsBackFromRestart]: () => isBack,
    });
    const told: string[] = [];
    // Subscribed before the writer is created, so that no toast is missed.
    TestBed.inject(ToastService).messages$.subscribe(({ message }) => told.push(message));
    const dialogs = () =>
      TestBed.inject(QuestionsService)
        .asked()
        .map(({ question }) => question.title);
    return { writer: TestBed.inject(SettingsWriterService), told, dialogs, bridge };
  }

  // Each case lists the answer, the outcome, the toasts and the titles of the dialogs still open
  // at the end.
  it.each([
    [code.Return_Ok, 'done', [], []],
    [code.Device_Rebooted, 'restarts', ['Device rebooted'], []],
    [code.Device_WriteFail, 'refused', ['Action was not successful'], ['Something went wrong.']],
    [404, 'refused', ['Action was not successful'], ['Something went wrong.']],
  ])('answered with %s: %s', async (answer, outcome, toasts, titles) => {
    const { writer, told, dialogs } = start(() => answer);

    expect(await writer.setSettings(device, [])).toBe(outcome);
    // Lets a restart run to its end, so that a waiting dialog is gone before the titles are
    // compared.
    await vi.runAllTimersAsync();

    expect([told, dialogs()]).toEqual([toasts, titles]);
  });

  it('keeps the user waiting for a device that restarts until it is back, and tells when it is not', async () => {
    // The executor of a promise runs at once, so `end` is the real resolver before anything calls
    // it; the empty function only satisfies the compiler.
    let end = (_isBack: boolean) => {};
    const restart = new Promise<boolean>((resolve) => (end = resolve));
    const { writer, told, dialogs } = start(() => code.Device_Rebooted_May_Need_Reconnect, restart);

    expect(await writer.restoreDefaultSettings({ ...device, deviceName: 'Altus 75' })).toBe('restarts');
    // Close to a minute later the device has still not answered, and the user must still see the
    // waiting dialog.
    await vi.advanceTimersByTimeAsync(59_000);
    expect(dialogs()).toEqual(['Rebooting']);

    end(false);
    // Advancing by 0 ms moves no clock but lets the pending promise callbacks run.
    await vi.advanceTimersByTimeAsync(0);
    expect([told, dialogs()]).toEqual([[], ['Altus 75 has not come back']]);
  });

  it('no longer asks to look after a device once it is there', async () => {
    const { writer, dialogs, bridge } = start(() => code.Device_Rebooted, false);
    const headset = { ...device, deviceName: 'Altus 75', productId: 1, serialNumber: 'A1' };
    await writer.setSettings(headset, []);
    await vi.advanceTimersByTimeAsync(0);
    // Same product but serial number B2 instead of A1: another headset, so the dialog stays.
    bridge.push(EventsDescriptor.DeviceAttached, { ...headset, deviceId: '2', serialNumber: 'B2' });
    expect(dialogs()).toEqual(['Altus 75 has not come back']);
    // The serial number fits again. The device id is a new one, 3 instead of 1, so the id cannot
    // be what the writer compares.
    bridge.push(EventsDescriptor.DeviceAttached, { ...headset, deviceId: '3' });
    await vi.advanceTimersByTimeAsync(0);
    expect(dialogs()).toEqual([]);
  });

  it('tells of a success that the view did not wait for, and whose settings are to be read again', async () => {
    const { writer, told } = start(() => code.Return_Ok);
    const late: string[] = [];
    writer.savedLate.subscribe((deviceId) => late.push(deviceId));

    // A signal that is not aborted means that the view is still waiting and learns of the success
    // from the outcome, so there is no toast.
    await writer.setSettings(device, [], new AbortController().signal);
    expect([told, late]).toEqual([[], []]);
    // Already aborted, as if the view had closed: now the toast and `savedLate` have to carry the
    // news.
    await writer.setSettings(device, [], AbortSignal.abort());
    expect([told, late]).toEqual([['Your changes have been saved'], ['1']]);
  });

  it('ends when the device does not answer', async () => {
    const { writer, dialogs } = start(() => new Promise(() => undefined));

    // Not awaited yet: neither call can end before the clock moves on, so awaiting here would hang
    // the test.
    const writing = writer.setSettings(device, []);
    const restoring = writer.restoreDefaultSettings(device);
    await vi.runAllTimersAsync();

    expect(await Promise.all([writing, restoring])).toEqual(['refused', 'refused']);
    expect(dialogs()).toEqual(['Something went wrong.', 'Something went wrong.']);
  });

  // The same code that gives a toast and a general failure after a write leads to the streaming
  // notice after a reset, without a toast.
  it('takes a refused reset for a camera in use', async () => {
    const { writer, told, dialogs } = start(() => code.Device_WriteFail);

    expect(await writer.restoreDefaultSettings(device)).toBe('refused');
    expect([told, dialogs()]).toEqual([[], ['Device is currently streaming']]);
  });
});
