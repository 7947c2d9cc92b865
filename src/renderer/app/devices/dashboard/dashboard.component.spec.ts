/*
 * Runs the dashboard against a faked IPC bridge and checks both what the user can see or press and
 * which messages go out. `open` installs the bridge, creates the component and hands back helpers
 * that read the live DOM at each call. A test pushes events as if they came over IPC, waits with
 * `settle` for the signals to reach the DOM, and then compares. The last test needs no component
 * and calls `windowButtons` directly.
 */
import { TestBed } from '@angular/core/testing';
import {
  BrowserWindowEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  ScheduledFirmwareEvents,
} from '@shared/events';
import {
  type DeviceAdapter,
  DeviceFirmwareUpdateState,
  type DeviceFirmware,
  type FirmwareSchedule,
  type SerializedDevice,
  deviceSettingGuids,
} from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { DashboardComponent } from './dashboard.component';
import { windowButtons } from './window-buttons';

/**
 * `isZorDevice` is true by default, which keeps the "Video" button out of the lists of usable
 * buttons. The cast lets a test give just the fields it needs.
 */
const device = (deviceId: string, more: Partial<SerializedDevice> = {}) =>
  ({ deviceId, deviceName: `Device ${deviceId}`, isZorDevice: true, ...more }) as DeviceAdapter;

const firmware = (deviceId: string) => ({ deviceId, isUpdateRequired: true }) as DeviceFirmware;

/**
 * `answers` is spread last, so a test can replace a default answer. The answers are functions and
 * are called for each request, so they can change during a test.
 */
async function open(attached: DeviceAdapter[] = [], answers: Record<string, () => unknown> = {}) {
  // The dashboard creates a ResizeObserver after its first render, so the stub must be in place
  // before the component. It never calls back, hence no window height is sent here.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  const bridge = installBridge({
    [EventsDescriptor.RequestConnectedDevices]: () => attached,
    [ScheduledFirmwareEvents.Load]: () => [],
    [ScheduledFirmwareEvents.LoadState]: () => ({ type: DeviceFirmwareUpdateState.None }),
    ...answers,
  });
  const page = TestBed.createComponent(DashboardComponent);
  const root: HTMLElement = page.nativeElement;
  const texts = (selector: string) =>
    [...root.querySelectorAll(selector)].map((element) => element.textContent.trim());
  const settle = () => page.whenStable();
  await settle();
  return {
    bridge,
    settle,
    names: () => texts('h2'),
    // Buttons with the class `menu` are left out, so the expectations say nothing about them.
    usable: () => texts('button:enabled:not(.menu)'),
    // Takes the first button whose text contains the words: "Updates" finds "Updates 2" but not
    // "Update now". Without a match the test fails with an error, and clicking a disabled button
    // sends nothing.
    press: (text: string) => {
      const buttons = [...root.querySelectorAll<HTMLElement>('button')];
      buttons.find((button) => button.textContent.includes(text))!.click();
    },
    text: () => root.textContent,
  };
}

describe('DashboardComponent', () => {
  afterEach(() => vi.unstubAllGlobals());

  it('shows the newest device first, and without any the way into the program', async () => {
    const { bridge, settle, names, usable, press } = await open([device('A'), device('B')]);
    // None of the devices has a place, so they keep the order in which they came, A, B, C, and the
    // dashboard reverses it.
    bridge.push(EventsDescriptor.DeviceAttached, device('C'));
    await settle();
    expect(names()).toEqual(['Device C', 'Device B', 'Device A']);

    for (const id of ['A', 'B', 'C']) bridge.push(EventsDescriptor.DeviceDettached, id);
    await settle();
    expect(usable()).toHaveLength(1);
    press('Open Morva Pallex');
    // One message without arguments: the outer array holds the messages, the inner one the
    // arguments of each.
    expect(bridge.sentOn('open-pallex')).toEqual([[]]);
  });

  it('offers updates, tells of planned ones, and lets nobody away from a running one', async () => {
    const { bridge, settle, usable, press, text } = await open([device('A')]);
    bridge.push(EventsDescriptorDevice.UpdateDataRefresh, {
      devices: [firmware('A')],
      updatesCount: 2,
    } as never);
    // A little time passes before the text is drawn, so slightly less than 91 minutes are left,
    // and the countdown shows the 90 whole ones. With exactly 90 it could already say 29 minutes.
    const updateAt = new Date(Date.now() + 91 * 60_000);
    bridge.push(ScheduledFirmwareEvents.Updated, [{ deviceId: 'A', updateAt } as FirmwareSchedule]);
    await settle();
    expect(usable()).toEqual(['Updates 2', 'Device A', 'Update now']);
    expect(text()).toContain('The update will start in 1\u00a0hour and 30\u00a0minutes');

    press('Updates');
    press('Update now');
    press('Device A');
    // The button for all updates sends no id, the one on the device sends its own.
    expect(bridge.sentOn('tray-update-clicked')).toEqual([[], ['A']]);
    expect(bridge.sentOn('tray-device-clicked')).toEqual([['A']]);

    bridge.push(BrowserWindowEvents.SetCriticalState, true);
    await settle();
    expect(usable()).toEqual([]);
  });

  it('sends whoever has a device that was left in update mode to the updates', async () => {
    const { bridge, usable, press } = await open([device('A', { isInFirmwareUpdateMode: true })]);
    expect(usable()).toEqual(['Device A', 'Recover now']);
    press('Device A');
    expect(bridge.sentOn('tray-update-clicked')).toEqual([['A']]);
  });

  it('frees the camera controller when another window has switched the gallery view off', async () => {
    // The answer below reads this variable at each request, so setting it to 0 later acts like a
    // change made in another window.
    let isOn = 1;
    const camera = device('A', { isVideoSupported: true });
    const { bridge, settle, usable } = await open([camera], {
      [EventsDescriptor.IsFeatureSupported]: () => true,
      [EventsDescriptorDevice.GetDeviceSettingDetails]: () => ({
        guid: deviceSettingGuids.TILORA_MODE,
        currValue: isOn,
      }),
    });
    // The camera controller is offered but has an obstacle while the view is on, so it isn't among
    // the enabled buttons.
    expect(usable()).toEqual(['Device A']);
    isOn = 0;
    // The record pushed is the same as before. The setting isn't part of it, so the button can
    // only become free if the update makes the dashboard read the setting again.
    bridge.push(EventsDescriptor.DeviceUpdated, camera, true);
    await settle();
    expect(usable()).toEqual(['Device A', 'Camera controller']);
  });
});

// With both flags false the device counts as a desk camera and gets "Video"; with `isNonZorDevice`
// true it gets no button at all.
it('offers the video window for desk cameras, not for old headsets', () => {
  const none = { isCameraControllerSupported: false, isTiloraViewEnabled: false };
  const buttons = (isNonZorDevice: boolean) =>
    windowButtons({ isZorDevice: false, isNonZorDevice, isMusicEqualizerSupported: false }, none);
  expect([buttons(false).map(({ text }) => text), buttons(true)]).toEqual([['Video'], []]);
});
