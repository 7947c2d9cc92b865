/*
 * Runs the pairing page against a fake bridge, which stands in for the service process: tests push
 * device events through it, answer the page's requests and read what was sent. `open` sets up the
 * bridge, the fake timers and the page, then returns helpers that act and look as a user would.
 * Results are read from buttons, from the open dialog and from the questions asked. Time moves
 * only through `after`, so a pushed event shows in the page once that has run.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { BluetoothPairingEvents, EventsDescriptor, EventsDescriptorDevice } from '@shared/events';
import {
  type BluetoothPairedDevice,
  type DeviceAdapter,
  type MorvaBluetoothDevice,
  type SerializedDevice,
  enumConnectionStatus,
} from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { DevicesService } from '../devices/devices.service';
import { QuestionsService } from '../controls/dialogs/questions.service';
import { PairingComponent } from './pairing.component';

/**
 * The name is derived from the id, so `dongle` becomes "Device dongle", which the expected texts
 * below rely on. Fields in `more` replace the defaults.
 */
const device = (deviceId: string, more: Partial<SerializedDevice> = {}) =>
  ({ deviceId, deviceName: `Device ${deviceId}`, isMorvaDevice: true, ...more }) as DeviceAdapter;
/**
 * The name doubles as the address, so two headsets in one test need different names.
 */
const headset = (name: string) =>
  ({
    deviceName: name,
    deviceBTAddr: name,
    isConnected: false,
    connectionStatus: enumConnectionStatus.DISCONNECTED,
  }) as BluetoothPairedDevice;

const bluetoothDongle = device('dongle', {
  isDongleDevice: true,
  bt: { isPairingListSupported: true, searchedBTDevices: [] },
});
/**
 * What a headset needs to be offered for cabled pairing; the last test changes one field at a time
 * to have a device left out.
 */
const onCable = { connectionType: 'USB', isDongleDevice: false, isInFirmwareUpdateMode: false } as const;
const dectDongle = device('dongle', { isDongleDevice: true, isDectDongleDevice: true });

/**
 * Entries in `answers` come last in the bridge's table and so replace the default answer for the
 * same channel.
 */
async function open(attached: DeviceAdapter[], answers: Record<string, (...args: never[]) => unknown> = {}) {
  const bridge = installBridge({
    [EventsDescriptor.RequestConnectedDevices]: () => attached,
    [BluetoothPairingEvents.BluetoothSearchNewDevices]: () => [''],
    [BluetoothPairingEvents.BluetoothStopSearchNewDevices]: () => [''],
    [BluetoothPairingEvents.BluetoothConnectToSearchedDevices]: () => [''],
    [BluetoothPairingEvents.GetSecureConnection]: () => [0],
    ...answers,
  });
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  // Faked before the page is created, so that timers the page starts are under the control of
  // `after`.
  vi.useFakeTimers();
  const page = TestBed.createComponent(PairingComponent);
  const after = async (milliseconds = 0) => {
    // The first round lets pending promises and effects run, so that timers they start exist
    // before the time passes. The last round renders what those timers caused.
    for (const wait of [0, milliseconds, 0]) {
      await vi.advanceTimersByTimeAsync(wait);
      TestBed.tick();
    }
  };
  const root: HTMLElement = page.nativeElement;
  await after();
  return {
    bridge,
    root,
    after,
    // Each call builds on the `bt` of `bluetoothDongle`, not on the call before, so a field from
    // an earlier push has to be given again to stay.
    tellBluetooth: (bt: Partial<MorvaBluetoothDevice>) =>
      bridge.push(EventsDescriptor.DeviceBluetoothDataUpdated, 'dongle', { ...bluetoothDongle.bt!, ...bt }),
    // Goes the way other pages go: the wish is left in the service, and the page takes it up in an
    // effect at the next `after`.
    searchWith: (dongle: SerializedDevice) =>
      TestBed.inject(DevicesService).dongleToSearchWith.set(dongle.deviceId),
    buttons: () => [...root.querySelectorAll('button')].map((button) => button.textContent.trim()),
    dialog: () => document.querySelector('[role=dialog]')?.textContent ?? '',
    press: async (text: string) => {
      const buttons = [
        ...root.querySelectorAll('button'),
        ...document.querySelectorAll('[role=dialog] button'),
      ];
      // Buttons of dialogs are listed after those of the page, so the last match prefers the
      // dialog when both have a "Pair". A text that matches no button makes the click throw, which
      // fails the test.
      (buttons.findLast((button) => button.textContent.includes(text)) as HTMLElement).click();
      await after();
    },
    // Answers every open question without a value, as the "Close" of a failed pairing does.
    dismiss: () =>
      TestBed.inject(QuestionsService)
        .asked()
        .forEach(({ answer }) => answer()),
    notices: () =>
      TestBed.inject(QuestionsService)
        .asked()
        .map(({ question }) => question.title),
  };
}

describe('PairingComponent', () => {
  afterEach(() => {
    // The page is destroyed while the timers are still faked, so its cleanup meets the same timers
    // that it started.
    TestBed.resetTestingModule();
    vi.useRealTimers();
  });

  it('offers no search before it knows whether the dongle lets its user choose', async () => {
    const { buttons, tellBluetooth, after } = await open([
      device('dongle', { isDongleDevice: true, isZorDevice: true, bt: { searchedBTDevices: [] } }),
    ]);
    expect(buttons()).not.toContain('Search');
    // Even an empty change carries `isPairingListSupported: true` from `bluetoothDongle`, a field
    // that the attached device did not have.
    tellBluetooth({});
    await after();
    expect(buttons()).toContain('Search');
  });

  it('says when pairing takes long, and in the end that it took too long', async () => {
    const { tellBluetooth, searchWith, after, dialog, press, bridge } = await open([bluetoothDongle]);
    searchWith(bluetoothDongle);
    await after();
    expect(dialog()).toContain('No Bluetooth devices found.');
    tellBluetooth({ searchedBTDevices: [headset('Buds')], isSearchingAndConnecting: true });
    await after();
    await press('Pair');

    // 31.9 seconds after the press there is no hint yet; 200 ms later, at 32.1 seconds, there is.
    // The limit has to lie between the two.
    await after(31_900);
    expect(dialog()).not.toContain('longer');
    await after(200);
    expect(dialog()).toContain('Pairing is taking longer than expected');
    // Brings the total to 122.1 seconds since the press.
    await after(90_000);
    expect(dialog()).toContain('Pairing timed out');
    await press('OK');

    expect(dialog()).toBe('');
    // Exactly one request to stop for the whole course, although the attempt timed out and the
    // dialog was closed as well.
    expect(bridge.sentOn(BluetoothPairingEvents.BluetoothStopSearchNewDevices)).toEqual([['dongle']]);
  });

  it('shows a headset as connecting while another one still has to leave', async () => {
    const { tellBluetooth, after, buttons } = await open([bluetoothDongle]);
    const [leaving, wanted] = [headset('Old'), headset('New')];
    // Both entries of the list are disconnected, so "Connecting" can come from `selectedBTDevice`
    // only.
    tellBluetooth({
      pairedBTDevices: [leaving, wanted],
      selectedBTDevice: { ...wanted, connectionStatus: enumConnectionStatus.CONNECTING },
    });
    await after();
    expect(buttons()).toContain('Connecting');
  });

  it('keeps the focus on the button that connects the only headset of a dongle', async () => {
    const { tellBluetooth, after, root } = await open([
      { ...bluetoothDongle, bt: { isPairingListSupported: false, searchedBTDevices: [] } },
    ]);
    // An element can take the focus only while it is in the document.
    document.body.append(root);
    const connect = [...root.querySelectorAll('button')].find(({ textContent }) =>
      /Connect/.test(textContent),
    )!;
    connect.focus();
    const texts: string[] = [];
    for (const bt of [{ isConnectingToLastPariedDev: true }, { connectedBTDeviceName: 'Buds' }]) {
      // Has to be repeated in each push, since the helper would otherwise set it to true and the
      // page would get another kind of dongle.
      tellBluetooth({ isPairingListSupported: false, ...bt });
      await after();
      // Read from the focused element, not looked up anew: had the button been replaced, the focus
      // would be lost and the text would differ.
      texts.push(document.activeElement!.textContent.trim());
    }
    expect(texts).toEqual(['Connecting', 'Disconnect']);
  });

  it('warns once of a headset that the dongle does not support, when it has come at the second attempt', async () => {
    const { tellBluetooth, searchWith, after, dialog, press, bridge, notices, dismiss } = await open([
      bluetoothDongle,
    ]);
    // One attempt from opening the dialog to its outcome. The outcome leaves out
    // `isSearchingAndConnecting`, so it also ends the search.
    const pairAndHear = async (outcome: Partial<MorvaBluetoothDevice>) => {
      searchWith(bluetoothDongle);
      tellBluetooth({ searchedBTDevices: [headset('Buds')], isSearchingAndConnecting: true });
      await after();
      await press('Pair');
      tellBluetooth(outcome);
      await after();
    };
    // The search ends with no connected name, which counts as a failure.
    await pairAndHear({});
    expect(notices()).toEqual(['Pairing failed']);
    dismiss();
    await pairAndHear({ connectedBTDeviceName: 'Buds' });
    // Success closes the dialog without a notice; the headset itself is not among the devices yet.
    expect([dialog(), notices()]).toEqual(['', []]);

    const buds = { deviceName: 'Buds', parentDeviceId: 'dongle', isConnectedWithBLEWithoutSupport: true };
    bridge.push(EventsDescriptor.DeviceAttached, device('buds', buds));
    // A single title, since `PairingDialogsService` lets a second wait replace the first. "Buds"
    // is matched by name, and its parent has to be this dongle.
    expect(notices()).toEqual([
      'The Buds is not officially supported with the Device dongle Bluetooth adapter.',
    ]);
  });

  it('waits for the headset that is paired with a DECT dongle by their buttons', async () => {
    // Already listed under the dongle but restarting, so its mere presence must not count as
    // paired.
    const wasReset = device('headset', { parentDeviceId: 'dongle', isRestarting: true });
    const { searchWith, after, dialog, notices, bridge } = await open([dectDongle, wasReset]);
    searchWith(dectDongle);
    await after();
    expect(dialog()).toContain('Wireless pairing');

    // A headset that comes to another dongle must not end the wait.
    bridge.push(EventsDescriptor.DeviceAttached, device('other', { parentDeviceId: 'other dongle' }));
    expect(notices()).toEqual([]);
    bridge.push(EventsDescriptor.DeviceAttached, device('headset', { parentDeviceId: 'dongle' }));
    await after();
    expect([dialog(), notices()]).toEqual(['', ['Pairing completed']]);
  });

  it('tells once how a cabled pairing went whose dialog has given way to another one', async () => {
    // Set when the page asks to pair by cable; calling it ends that request, so the test decides
    // how long the pairing lasts.
    let answer: () => void;
    const { searchWith, after, dialog, press, notices, bridge } = await open(
      [dectDongle, device('headset', onCable)],
      {
        [EventsDescriptorDevice.CheckIfIsDectHeadset]: () => true,
        [EventsDescriptorDevice.PairViaCable]: () => new Promise<void>((resolve) => (answer = resolve)),
      },
    );
    await press('Pair');
    // The first press opens the dialog from the card, the second one starts the pairing in it.
    await press('Pair');
    searchWith(dectDongle);
    await after();
    expect(dialog()).toContain('Wireless pairing');
    // The headset shows up under the dongle while the cable request is still open. The wireless
    // dialog must not report this as its own success, or the user would be told twice.
    bridge.push(EventsDescriptor.DeviceAttached, device('headset', { parentDeviceId: 'dongle' }));
    expect(notices()).toEqual([]);
    await press('Cancel');
    await press('Pair');
    // Opened again, the dialog shows the pairing that is still running.
    expect(dialog()).toMatch(/Device headset\s*Pairing/);
    answer!();
    await after();
    expect([dialog(), notices()]).toEqual(['', ['Pairing completed']]);
  });

  it('keeps showing a headset and its dongle that leave while they are paired by cable', async () => {
    let answer: (failure?: { error: string }) => void;
    const { after, dialog, press, notices, bridge } = await open(
      [
        dectDongle,
        device('headset', onCable),
        device('silent', onCable),
        device('updating', { ...onCable, isInFirmwareUpdateMode: true }),
        device('wireless', { ...onCable, connectionType: 'DECT' }),
      ],
      {
        // `silent` never answers, to show that one mute device does not block the others.
        [EventsDescriptorDevice.CheckIfIsDectHeadset]: ({ deviceId }: SerializedDevice) =>
          deviceId === 'silent' ? new Promise(() => undefined) : true,
        [EventsDescriptorDevice.PairViaCable]: () => new Promise((resolve) => (answer = resolve)),
      },
    );
    await press('Pair');
    // Only two are asked: `updating` is left out for its firmware mode, `wireless` for its
    // connection and the dongle for being no headset.
    expect(bridge.sentOn(EventsDescriptorDevice.CheckIfIsDectHeadset)).toEqual([
      [{ deviceId: 'headset' }],
      [{ deviceId: 'silent' }],
    ]);
    await after(5000);
    await press('Pair');
    // With both gone from the list, the dialog stays only because a cabled pairing is under way;
    // `PairingDialogsService` would otherwise close it.
    bridge.push(EventsDescriptor.DeviceDettached, 'headset');
    bridge.push(EventsDescriptor.DeviceDettached, 'dongle');
    await after();
    expect(dialog()).toMatch(/Device headset\s*Pairing/);

    // The failure arrives as a normal answer with an `error`, not as a rejected promise.
    answer!({ error: 'Error: Pairing was not completed, please try again' });
    await after();
    expect([dialog(), notices()]).toEqual(['', ['Pairing failed']]);
  });
});
