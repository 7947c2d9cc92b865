/*
 * Checks the Bluetooth service with two dongles of the test support: one that keeps a pairing
 * list, and one that pairs with whichever headset answers. Requests to search, connect or let go
 * answer with a text that is empty on success. What comes of them shows later, in the device's
 * `bt` state and in the data pushed to the pages, so tests await the answer first and then poll
 * with `until`. Trouble is staged in the device, by calls that fail, stall or are replaced by
 * spies. The helpers share `services` and `id`, which are set anew before each test.
 */
import {
  type BluetoothPairedDevice,
  type MorvaBluetoothDevice,
  enumAPIReturnCode,
  enumBTPairedListType,
  enumConnectionStatus,
  enumDeviceBtnType,
  enumSecureConnectionMode,
  timing,
} from '@shared/models';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';

const { CONNECTED, DISCONNECTED, CONNECTING, DISCONNECTING } = enumConnectionStatus;

let services: DeviceServices;
/**
 * Set by `attachDongle`. The helpers read it whenever they are called, so a test that changes
 * dongles only has to assign it.
 */
let id: string;
// Runs before the hooks inside the `describe` blocks, which need the services to attach their
// dongle.
beforeEach(async () => (services = await startDeviceServices()));
afterEach(async () => {
  // A test that fails inside `waitForFollowUps` leaves the fake timers on, so the real ones return
  // before the services end.
  vi.useRealTimers();
  await services.end();
});

/**
 * Looks the device up on each call, so that `until` sees changes. It throws once the device is
 * gone: a test that detaches it must take its entries before.
 */
const state = () => services.devices.getDevice(id)!.bt as Required<MorvaBluetoothDevice>;
const names = () => state().pairedBTDevices.map(({ deviceName }) => deviceName);
const entry = (name: string) => state().pairedBTDevices.find(({ deviceName }) => deviceName === name)!;
const statusOf = (name: string) => entry(name).connectionStatus;
/**
 * Takes the name of a call to the device, not of a method of the service, and spoils the next such
 * call only; the one after it works again.
 */
const fail = (call: string) => services.commands.failNext(Number(id), call);
const pushes = () => services.pushed('device-bluetooth-data-updated') as [string, MorvaBluetoothDevice][];
/**
 * Needs a push to be there already, which `attachDongle` sees to. It doesn't look at which dongle
 * the push is about.
 */
const lastPush = () => pushes().at(-1)![1];

async function attachDongle(name: string): Promise<void> {
  id = await services.attach(name);
  // The first push for this dongle tells that its Bluetooth data has been read; before it, `state`
  // might find nothing.
  await until(() => pushes().some(([dongle]) => dongle === id));
}

/** Lets twenty seconds pass for the program, and the devices finish what they do. */
async function waitForFollowUps(work: () => Promise<unknown>): Promise<void> {
  // What isn't listed stays real, `setImmediate` for one, so work that relies on it goes on while
  // the clock stands still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  // Timers must be set under the fake clock to be advanced by it, so whatever has a follow-up has
  // to start inside `work`.
  await work();
  // One second more than the limit for pairing, so that what is due exactly at the limit has
  // happened too.
  await vi.advanceTimersByTimeAsync(timing.BT_PAIRING_TIMEOUT + 1_000);
  vi.useRealTimers();
}

describe('a dongle with a pairing list', () => {
  beforeEach(() => attachDongle('nexo-400'));

  it('shows the newest pairing first, with the connected headset selected', () => {
    expect(names()).toEqual(['Morva Piro 55', 'Morva Altus 45']);
    expect(state()).toMatchObject({
      isPairingListSupported: true,
      isAutoParingEnable: true,
      connectedBTDeviceName: 'Morva Piro 55',
      selectedBTDevice: { deviceName: 'Morva Piro 55', connectionStatus: CONNECTED },
    });
  });

  it('finds headsets, and connects the one that the user picks', async () => {
    await expect(services.bluetooth.searchForNewBTDevices(id)).resolves.toBe('');
    // The empty answer only says that the search has begun; the three headsets come in afterwards.
    await until(() => state().searchedBTDevices.length === 3 && !state().isSearchingNewDevices);
    const buds = state().searchedBTDevices.find(({ deviceName }) => deviceName === 'Morva Piro Buds')!;
    await expect(services.bluetooth.connectToSearchedDevice(id, buds)).resolves.toBe('');
    await until(() => state().connectedBTDeviceName === 'Morva Piro Buds');
    // Success also empties the list of found headsets, and the one connected before is let go.
    expect(state()).toMatchObject({ isSearchingAndConnecting: false, searchedBTDevices: [] });
    expect(statusOf('Morva Piro 55')).toBe(DISCONNECTED);
  });

  it("doesn't stay busy with a found headset that it refuses", async () => {
    fail('connectNewDeviceAsync');
    const stranger = { deviceName: 'X', deviceBTAddr: '1', isConnected: false, isBLE: false };
    await expect(services.bluetooth.connectToSearchedDevice(id, stranger)).resolves.toMatch(/error/);
    // Looks at the push and not only at the state: a page that isn't told would go on showing that
    // it is busy.
    expect(lastPush().isSearchingAndConnecting).toBe(false);
  });

  it('connects nobody any more once the user lets a headset go', async () => {
    services.commands.stallNext(Number(id), 'connectNewDeviceAsync');
    const stranger = { deviceName: 'X', deviceBTAddr: '1', isConnected: false, isBLE: false };
    // Not awaited, because the stalled call leaves this request open. The flag must fall through
    // the disconnect alone.
    void services.bluetooth.connectToSearchedDevice(id, stranger);
    await until(() => state().isSearchingAndConnecting);
    await services.bluetooth.disconnectFromBTPairedDevice(id, entry('Morva Piro 55'));
    expect(lastPush().isSearchingAndConnecting).toBe(false);
  });

  it('lets one headset go before it takes the next', async () => {
    const altus = entry('Morva Altus 45');
    // A spy without an implementation passes calls on, so the headset really connects and the
    // order can still be seen.
    const connecting = vi.spyOn(services.zorDevices, 'bt_connectPairedDevice');
    const switching = services.bluetooth.connectToBTPairedDevice(id, altus);
    await until(() => statusOf('Morva Piro 55') === DISCONNECTED);
    // The old headset has gone by now, and only then may the call for the new one go out.
    expect(connecting).not.toHaveBeenCalled();
    await expect(switching).resolves.toBe('');
    await until(() => state().connectedBTDeviceName === 'Morva Altus 45');
    expect([statusOf('Morva Altus 45'), statusOf('Morva Piro 55')]).toEqual([CONNECTED, DISCONNECTED]);
  });

  it('takes the headset that the user picked last, when the choice changes while one leaves', async () => {
    // Another headset is known, which is the first choice.
    await services.bluetooth.searchForNewBTDevices(id);
    await until(() => state().searchedBTDevices.length === 3);
    const buds = state().searchedBTDevices.find(({ deviceName }) => deviceName === 'Morva Piro Buds')!;
    await services.bluetooth.connectToSearchedDevice(id, buds);
    await until(() => state().connectedBTDeviceName === 'Morva Piro Buds');

    // Set up after the earpieces have connected, so that their own connection isn't counted below.
    const connecting = vi.spyOn(services.zorDevices, 'bt_connectPairedDevice');
    const first = services.bluetooth.connectToBTPairedDevice(id, entry('Morva Altus 45'));
    // Asked for without awaiting the first, while the earpieces are still leaving.
    const second = services.bluetooth.connectToBTPairedDevice(id, entry('Morva Piro 55'));
    // No await lies between: the new choice shows at once, and the first one falls back from
    // CONNECTING before the dongle hears of it.
    expect([statusOf('Morva Altus 45'), statusOf('Morva Piro 55')]).toEqual([DISCONNECTED, CONNECTING]);
    // Being overtaken is no failure, so the first request answers with an empty text too.
    await expect(Promise.all([first, second])).resolves.toEqual(['', '']);
    await until(() => state().connectedBTDeviceName === 'Morva Piro 55');
    // The name is the second argument of each call. Altus 45 is missing, as its request was
    // dropped before it reached the dongle.
    expect(connecting.mock.calls.map(([, name]) => name)).toEqual(['Morva Piro 55']);
  });

  it('shows at once that a headset comes back', async () => {
    await services.bluetooth.disconnectFromBTPairedDevice(id, entry('Morva Piro 55'));
    await until(() => statusOf('Morva Piro 55') === DISCONNECTED);
    const connecting = services.bluetooth.connectToBTPairedDevice(id, entry('Morva Piro 55'));
    // Pushed before the request first waits, so it can be checked without an await.
    expect(lastPush().selectedBTDevice?.connectionStatus).toBe(CONNECTING);
    await expect(connecting).resolves.toBe('');
    await until(() => lastPush().selectedBTDevice?.connectionStatus === CONNECTED);
  });

  it("says why it won't change headsets, and shows how things stand", async () => {
    fail('disconnectPairedDeviceAsync');
    await expect(services.bluetooth.connectToBTPairedDevice(id, entry('Morva Altus 45'))).resolves.toMatch(
      /error/,
    );
    // The old headset didn't leave, so the new one isn't tried, and its CONNECTING is taken back.
    expect([statusOf('Morva Altus 45'), statusOf('Morva Piro 55')]).toEqual([DISCONNECTED, CONNECTED]);

    // This time the old headset does leave and the new one fails, which leaves nobody connected.
    fail('connectPairedDeviceAsync');
    await expect(services.bluetooth.connectToBTPairedDevice(id, entry('Morva Altus 45'))).resolves.toMatch(
      /error/,
    );
    expect(lastPush().pairedBTDevices!.map(({ connectionStatus }) => connectionStatus)).toEqual([
      DISCONNECTED,
      DISCONNECTED,
    ]);
  });

  it('leaves a search alone that follows a pairing', async () => {
    // The dongle accepts the pairing but nothing comes of it, so the service's follow-up is still
    // due when the search begins.
    vi.spyOn(services.zorDevices.getDeviceType(id)!, 'connectNewDeviceAsync').mockResolvedValue();
    await waitForFollowUps(async () => {
      await services.bluetooth.connectToSearchedDevice(id, entry('Morva Altus 45'));
      await services.bluetooth.searchForNewBTDevices(id);
      expect(lastPush().isSearchingAndConnecting).toBe(false);
    });
    // The follow-up of the pairing has come due by now; had it ended the search or cleared its
    // results, fewer than three would be left.
    expect(state().searchedBTDevices).toHaveLength(3);
  });

  it('keeps the list that it read last when the dongle refuses to tell it', async () => {
    vi.spyOn(services.zorDevices.getDeviceType(id)!, 'getPairingListAsync').mockRejectedValue({ code: 1 });
    await services.bluetooth.disconnectFromBTPairedDevice(id, entry('Morva Piro 55'));
    // The status changes although the list can't be read again, so it has to come from what the
    // dongle reports by itself.
    await until(() => statusOf('Morva Piro 55') === DISCONNECTED);
    expect(names()).toHaveLength(2);
    // A direct question for the list passes the device's error on, unlike the requests that turn
    // it into a text.
    await expect(services.bluetooth.getPairingListAsync(id)).rejects.toEqual({ code: 1 });
  });

  it('asks again when nothing came of a connect, and says so', async () => {
    await services.bluetooth.disconnectFromBTPairedDevice(id, entry('Morva Piro 55'));
    await until(() => statusOf('Morva Piro 55') === DISCONNECTED);
    // The dongle says yes and does nothing, so no event ever confirms the connection.
    vi.spyOn(services.zorDevices.getDeviceType(id)!, 'connectPairedDeviceAsync').mockResolvedValue();
    let answer: Promise<string>;
    await waitForFollowUps(async () => {
      // Kept and not awaited here: it settles only when the clock moves on, which happens after
      // this callback, so awaiting it would block the test.
      answer = services.bluetooth.connectToBTPairedDevice(id, entry('Morva Altus 45'));
      await vi.advanceTimersByTimeAsync(1000);
      expect(lastPush().pairedBTDevices!.map(({ connectionStatus }) => connectionStatus)).toContain(
        CONNECTING,
      );
    });
    await expect(answer!).resolves.toBe('The headset did not answer');
    expect(statusOf('Morva Altus 45')).toBe(DISCONNECTED);
  });

  it('leaves no headset "disconnecting" for ever when the dongle has fallen silent', async () => {
    // A promise that never settles; typed `never`, it fits whatever the replaced method returns.
    const silence = () => new Promise<never>(() => undefined);
    vi.spyOn(services.devices, 'bt_disconnectPairedDevice').mockImplementation(silence);
    vi.spyOn(services.devices, 'bt_getPairingList').mockImplementation(silence);
    await waitForFollowUps(async () => {
      void services.bluetooth.disconnectFromBTPairedDevice(id, entry('Morva Piro 55'));
      await vi.advanceTimersByTimeAsync(60_000);
    });
    // Nothing has confirmed that the headset left, so DISCONNECTING gives way to the last state
    // known.
    expect(statusOf('Morva Piro 55')).toBe(CONNECTED);
  });

  it('keeps what is under way when the dongle sends its list', async () => {
    // Written straight into the live entry, as if a disconnect were under way.
    entry('Morva Piro 55').connectionStatus = DISCONNECTING;
    // The dongle's list carries no `connectionStatus`, so the DISCONNECTING expected below can
    // only come from what the service held before.
    const pairedDevice = state().pairedBTDevices.map(({ deviceName, deviceBTAddr, isConnected, isBLE }) => ({
      deviceName,
      deviceBTAddr,
      isConnected,
      isBLE,
    }));
    services.bluetooth.onBTPairingListChange(
      { listType: enumBTPairedListType.PairedDevices, pairedDevice },
      id,
    );
    expect(lastPush().pairedBTDevices!.map(({ connectionStatus }) => connectionStatus)).toEqual([
      DISCONNECTING,
      DISCONNECTED,
    ]);
  });

  it('shows who comes and goes though it leaves each question open', async () => {
    const dongle = services.zorDevices.getDeviceType(id)!;
    const silence = () => new Promise<never>(() => undefined);
    // With both questions left open, only the dongle's own events can tell who comes and goes.
    for (const call of ['getPairingListAsync', 'getConnectedBTDeviceNameAsync'] as const)
      vi.spyOn(dongle, call).mockImplementation(silence);
    const shown = () => [lastPush().connectedBTDeviceName, lastPush().selectedBTDevice?.connectionStatus];
    await services.bluetooth.disconnectFromBTPairedDevice(id, entry('Morva Piro 55'));
    await until(() => shown()[1] === DISCONNECTED);
    // The headset stays selected after it has left, so that the page can offer to connect it
    // again.
    expect(shown()).toEqual(['', DISCONNECTED]);
    await services.bluetooth.connectToBTPairedDevice(id, entry('Morva Piro 55'));
    expect(shown()).toEqual(['Morva Piro 55', CONNECTED]);
  });

  it('takes no late answer for the truth when it has told something newer', async () => {
    const { HeadsetConnection } = enumDeviceBtnType;
    const { bluetooth, zorDevices } = services;
    let answer = () => {};
    // Only the first question for the list is held back until `answer` is called; later ones get
    // the dongle's real reply.
    vi.spyOn(zorDevices.getDeviceType(id)!, 'getPairingListAsync').mockReturnValueOnce(
      new Promise((resolve) => (answer = () => resolve(state().pairedBTDevices))),
    );
    // Not awaited, since it waits for the list held back above; the empty name is pushed before
    // that.
    const leaving = bluetooth.onDeviceBtnPress(HeadsetConnection, false, id);
    expect(lastPush().connectedBTDeviceName).toBe('');
    await bluetooth.onDeviceBtnPress(HeadsetConnection, true, id);
    // The answer to the older question arrives after the newer event was dealt with. If it were
    // still used, the headset would look gone.
    answer();
    await leaving;
    expect(lastPush().connectedBTDeviceName).toBe('Morva Piro 55');
    expect(statusOf('Morva Piro 55')).toBe(CONNECTED);
  });

  it('offers to connect a headset that is out of range', async () => {
    await services.bluetooth.onDeviceBtnPress(enumDeviceBtnType.OutOfRange, true, id);
    expect(lastPush()).toMatchObject({
      connectedBTDeviceName: '',
      selectedBTDevice: { deviceName: 'Morva Piro 55', connectionStatus: DISCONNECTED },
    });
    expect(statusOf('Morva Piro 55')).toBe(DISCONNECTED);
  });

  it('asks again for what it has refused to tell when it came', async () => {
    services.commands.detach(Number(id));
    // Attached by `commands` directly, so that both failures are planned before the program puts
    // its first questions.
    const dongle = services.commands.attach('nexo-400');
    for (const call of ['isPairingListSupportedAsync', 'getPairingListAsync'])
      services.commands.failNext(dongle, call);
    id = String(dongle);
    await until(() => pushes().some(([one]) => one === id));
    // The first question failed, so `true` shows that it was asked a second time.
    expect(state().isPairingListSupported).toBe(true);
    expect(names()).toEqual(['Morva Piro 55', 'Morva Altus 45']);
  });

  it("shows who has connected even when it doesn't tell the name", async () => {
    fail('getConnectedBTDeviceNameAsync');
    await services.bluetooth.onDeviceBtnPress(enumDeviceBtnType.HeadsetConnection, true, id);
    // The dongle refuses the name, so it has to come from what else the service knows of the
    // headset.
    expect(lastPush().connectedBTDeviceName).toBe('Morva Piro 55');
  });

  it('selects another headset when the selected one is forgotten by whatever way', async () => {
    const altus = entry('Morva Altus 45');
    // Selects the headset that is about to be forgotten; otherwise Piro 55 would be selected
    // anyway and the check below would prove nothing.
    services.bluetooth.updateSelectedBTPairedDevice(id, altus.deviceBTAddr);
    await expect(services.bluetooth.clearPairedDeviceAsync(id, altus)).resolves.toBe('');
    await until(() => names().length === 1);
    expect(lastPush().selectedBTDevice?.deviceName).toBe('Morva Piro 55');
  });

  it('forgets a headset', async () => {
    const altus = entry('Morva Altus 45');
    await expect(services.bluetooth.unpairSelectedDevice(id, altus)).resolves.toBe('');
    expect(names()).toEqual(['Morva Piro 55']);
    // It is no longer in the list, so forgetting it once more is answered as a failure.
    await expect(services.bluetooth.clearPairedDeviceAsync(id, altus)).resolves.toBe('Something went wrong');
  });

  it('tells its modes', async () => {
    const { bluetooth } = services;
    fail('setAutoPairingAsync');
    await expect(bluetooth.setAutoPairingStatus(id, false)).resolves.toMatch(/error/);
    // A refused change must leave the flag as it was; the same request then works, as the failure
    // was for one call.
    expect(state().isAutoParingEnable).toBe(true);
    await expect(bluetooth.setAutoPairingStatus(id, false)).resolves.toBe('');
    expect(lastPush().isAutoParingEnable).toBe(false);
    await expect(bluetooth.getSecureConnectionMode(id)).resolves.toBe(
      enumSecureConnectionMode.SC_LEGACY_MODE,
    );
    services.commands.failNext(Number(id), 'getSecureConnectionModeAsync', enumAPIReturnCode.Not_Supported);
    // A dongle that doesn't know the question yields `undefined`, not an error text or a
    // rejection.
    await expect(bluetooth.getSecureConnectionMode(id)).resolves.toBeUndefined();
  });

  it('that is gone fails politely', async () => {
    // Taken while the dongle is still there, because `entry` can't look it up afterwards.
    const altus = entry('Morva Altus 45') as BluetoothPairedDevice;
    services.commands.detach(Number(id));
    // The program has to learn of the loss first, or the requests would still find the device.
    await until(() => services.pushed('device-dettached').length);
    const { bluetooth } = services;
    await expect(bluetooth.searchForNewBTDevices(id)).resolves.toContain('not found');
    await expect(bluetooth.connectToBTPairedDevice(id, altus)).resolves.toContain('not found');
    await expect(bluetooth.unpairSelectedDevice(id, altus)).resolves.toContain('not found');
    await expect(bluetooth.clearPairedDeviceAsync(id, altus)).resolves.toContain('not found');
  });
});

describe('a dongle without a pairing list', () => {
  beforeEach(() => attachDongle('nexo-370'));

  it('pairs with the first headset that answers, and lets it go', async () => {
    await expect(services.bluetooth.searchAndConnectToNewBTDevice(id)).resolves.toBe('');
    // There is no list to choose from: the empty answer means that pairing has begun, and the name
    // shows who came.
    await until(() => state().connectedBTDeviceName === 'Morva Piro 55');
    expect(lastPush().isSearchingAndConnecting).toBe(false);
    await expect(services.bluetooth.disconnectBTDevice(id)).resolves.toBe('');
    await until(() => state().connectedBTDeviceName === '');
    expect(lastPush().isDisconnectingToLastPariedDev).toBe(false);
  });

  it("doesn't search for ever when a request gets lost", async () => {
    // The request never returns, so only a time limit in the service can end the search.
    vi.spyOn(services.zorDevices.getDeviceType(id)!, 'setBTPairingAsync').mockReturnValue(
      new Promise(() => {}),
    );
    let answer: Promise<string>;
    await waitForFollowUps(async () => {
      answer = services.bluetooth.searchAndConnectToNewBTDevice(id);
      // Ten seconds here and the rest in `waitForFollowUps` are more than the service waits for an
      // answer.
      await vi.advanceTimersByTimeAsync(10_000);
    });
    await expect(answer!).resolves.toBe('The dongle did not answer');
    expect(lastPush().isSearchingAndConnecting).toBe(false);
  });

  it.each(['connectBTDevice', 'disconnectBTDevice'] as const)(
    'is free again after a %s and a search that were asked for at once',
    async (request) => {
      // Both go out in the same turn, so neither knows how the other ends; each sets a busy flag
      // of its own, and no flag may stay up.
      await waitForFollowUps(() =>
        Promise.all([services.bluetooth[request](id), services.bluetooth.searchAndConnectToNewBTDevice(id)]),
      );
      expect(lastPush()).toMatchObject({
        isSearchingAndConnecting: false,
        isConnectingToLastPariedDev: false,
        isDisconnectingToLastPariedDev: false,
      });
    },
  );

  it('ends its pairing mode when nobody answers', async () => {
    vi.spyOn(services.zorDevices.getDeviceType(id)!, 'setBTPairingAsync').mockResolvedValue();
    await waitForFollowUps(async () => {
      await services.bluetooth.searchAndConnectToNewBTDevice(id);
      // The dongle has accepted, but no headset has come yet, so the page must still show a
      // search; the time limit ends it later.
      expect(lastPush().isSearchingAndConnecting).toBe(true);
    });
    expect(lastPush().isSearchingAndConnecting).toBe(false);
  });
});
