/*
 * Checks how `DevicesService` keeps its list and its current device in step with the events pushed
 * over a faked bridge, and which devices are offered pairing. `start` waits until the first list
 * has been taken in, so most tests begin from a settled state. The one about devices that go while
 * the list is on its way sets up its own bridge to hold the answer back. The names of devices are
 * tested at the end without any service.
 */
import { TestBed } from '@angular/core/testing';
import { EventsDescriptor } from '@shared/events';
import { type BatteryStatus, type DeviceAdapter } from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { pageNameLines, tileNameLines } from './device-name';
import { DevicesService } from './devices.service';

const device = (deviceId: string, more: Partial<DeviceAdapter> = {}) =>
  ({ deviceId, deviceName: `Device ${deviceId}`, ...more }) as DeviceAdapter;

async function start(attached: DeviceAdapter[] = []) {
  const bridge = installBridge({ [EventsDescriptor.RequestConnectedDevices]: () => attached });
  const devices = TestBed.inject(DevicesService);
  // The first list arrives asynchronously. Without this wait the events of a test would mix with
  // the loading.
  await vi.waitFor(() => expect(devices.listing()).toBe('known'));
  return { bridge, devices, ids: () => devices.getDevices().map(({ deviceId }) => deviceId) };
}

describe('DevicesService', () => {
  afterEach(() => vi.useRealTimers());

  it('keeps the list in step: each device once, none that has gone, none that nobody announced', async () => {
    const { bridge, devices, ids } = await start([device('1')]);

    bridge.push(EventsDescriptor.DeviceAttached, device('2'));
    // Device 1 is listed already: announcing it again adds no second entry but replaces its
    // record.
    bridge.push(EventsDescriptor.DeviceAttached, device('1', { isResetSupported: true }));
    bridge.push(EventsDescriptor.DeviceUpdated, device('2', { customName: 'Mine' }), true);
    // An update for a device that was never attached must not list it.
    bridge.push(EventsDescriptor.DeviceUpdated, device('3'), false);
    expect(ids()).toEqual(['1', '2']);
    expect(devices.getDevice('1')?.isResetSupported).toBe(true); // not known yet when the window opened
    expect(devices.getDevice('2')?.customName).toBe('Mine');

    bridge.push(EventsDescriptor.DeviceDettached, '1');
    expect(ids()).toEqual(['2']);
  });

  it('lists each device in its place', async () => {
    // Device 4 has no place yet and therefore sorts behind all that have one.
    const { bridge, ids } = await start([device('1', { place: 1 }), device('3', { place: 3 }), device('4')]);
    bridge.push(EventsDescriptor.DeviceAttached, device('9'), 2);
    expect(ids()).toEqual(['1', '9', '3', '4']);
    // For a moment 5 stands before 4, which still has no place. Announcing 4 again with its place
    // sorts the list into 1, 9, 3, 4, 5.
    bridge.push(EventsDescriptor.DeviceAttached, device('5'), 5);
    bridge.push(EventsDescriptor.DeviceAttached, device('4'), 4);
    expect(ids()).toEqual(['1', '9', '3', '4', '5']);
  });

  it('touches one record only when a battery reports', async () => {
    const { bridge, devices } = await start([device('1'), device('2')]);
    // The records are kept to compare identity afterwards: device 1 must still be the very same
    // object, while device 2 gets a new one with the battery status added.
    const [one, two] = devices.getDevices();

    bridge.push(EventsDescriptor.DeviceBatteryStatusUpdated, '2', { levelInPercent: 40 } as BatteryStatus);

    expect(devices.getDevices()[0]).toBe(one);
    expect(devices.getDevices()[1]).toEqual({ ...two, batteryStatus: { levelInPercent: 40 } });
  });

  it('leaves out a device that goes while the list is on its way, unless it comes back', async () => {
    let answer = (_devices: DeviceAdapter[]): void => undefined;
    // The promise runs its executor at once, so `answer` is already the real resolver when it is
    // called below. Until then the request stays open.
    const answered = new Promise<DeviceAdapter[]>((resolve) => (answer = resolve));
    const bridge = installBridge({ [EventsDescriptor.RequestConnectedDevices]: () => answered });
    const devices = TestBed.inject(DevicesService);
    // Both go before the list has arrived, but only 2 comes back. The late answer still names 1, 2
    // and 3, and 1 has to be left out of it.
    for (const id of ['1', '2']) bridge.push(EventsDescriptor.DeviceDettached, id);
    bridge.push(EventsDescriptor.DeviceAttached, device('2'));
    answer(['1', '2', '3'].map((id) => device(id)));

    await vi.waitFor(() => expect(devices.listing()).toBe('known'));
    expect(devices.getDevices().map(({ deviceId }) => deviceId)).toEqual(['2', '3']);
  });

  it('lets the current device follow its record until it is gone', async () => {
    const { bridge, devices } = await start([device('1')]);
    // The current device is set by id, so after an update `currentDevice` gives the new record,
    // and undefined once the device is detached.
    devices.setCurrentDevice('1');

    bridge.push(EventsDescriptor.DeviceUpdated, device('1', { customName: 'Mine' }), true);
    expect(devices.currentDevice()?.customName).toBe('Mine');

    bridge.push(EventsDescriptor.DeviceDettached, '1');
    expect(devices.currentDevice()).toBeUndefined();
  });

  it('takes a device that comes back from a restart for the one that went', async () => {
    const { bridge, devices, ids } = await start([device('1'), device('2')]);
    devices.setCurrentDevice('1');
    // No detach event comes before this one. The same id means the same device, so it keeps its
    // position and stays the current one.
    bridge.push(EventsDescriptor.DeviceAttached, device('1', { customName: 'Back' }));

    expect(ids()).toEqual(['1', '2']);
    expect(devices.currentDevice()?.customName).toBe('Back');
  });

  // Only the first row meets all conditions; each of the others breaks a single one: the product
  // id, the `bt` data or being a dongle.
  it.each([
    [{ isDongleDevice: true, bt: { searchedBTDevices: [] }, productId: 41796 }, true],
    [{ isDongleDevice: true, bt: { searchedBTDevices: [] }, productId: 41798 }, false],
    [{ isDongleDevice: true, bt: null, productId: 41796 }, false],
    [{ isDongleDevice: false, bt: { searchedBTDevices: [] }, productId: 41796 }, false],
  ])('offers pairing for %o: %s', async (fields, expected) => {
    // The list is empty on purpose: the decision rests on the record passed in, not on a listed
    // device.
    const { devices } = await start();
    expect(devices.shouldShowPairingButton(device('1', fields))).toBe(expected);
  });
});

describe('names of devices', () => {
  // Each row holds the names, the lines on a tile and the lines on the device's page. A blank at
  // the very start doesn't split a name. A custom name equal to the product's name stays whole on
  // the tile but is split on the page.
  it.each([
    [{ deviceName: 'Morva Altus 75' }, ['Morva', 'Altus 75'], ['Morva', 'Altus 75']],
    [{ deviceName: 'Altus' }, ['Altus'], ['Altus']],
    [{ deviceName: ' Altus 75' }, [' Altus 75'], [' Altus 75']],
    [{ deviceName: 'Morva Altus', customName: 'My old one' }, ['My old one'], ['My old one']],
    [{ deviceName: 'Morva Altus', customName: 'Morva Altus' }, ['Morva Altus'], ['Morva', 'Altus']],
  ])('%o', (names, onTile, onPage) => {
    expect(tileNameLines(names)).toEqual(onTile);
    expect(pageNameLines(names)).toEqual(onPage);
  });
});
