/*
 * Checks how headsets come to belong to a dongle or a DECT base, seen through the events, the
 * pairing lists and the parent of each device. Every test gets a program of its own, attaches
 * simulated models to it and ends it afterwards. The dongle tests also collect events as short
 * texts, so that their order can be compared. After a step with later effects they await
 * program.quiet() before they look.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { commands } from '../controls';
import {
  type DeviceType,
  enumAPIReturnCode,
  enumBTPairedListType,
  enumDeviceBtnType,
  enumDeviceConnectionType,
} from '../index';
import { startProgram, type ToldProgram } from '../testing';

let program: ToldProgram;
beforeEach(async () => (program = await startProgram()));
afterEach(() => program.end());

describe('a dongle', () => {
  let dongle: DeviceType;
  let heard: string[];
  // Runs after the outer beforeEach, so the program is there. The listeners come after the
  // attaching, so what the dongle raised before that isn't in the list.
  beforeEach(async () => {
    dongle = await program.attach('nexo-400');
    heard = [];
    dongle.on('btnPress', (code, value) => heard.push(`${enumDeviceBtnType[code]} ${value}`));
    dongle.on('onBTParingListChange', ({ listType, pairedDevice }) =>
      heard.push(`${enumBTPairedListType[listType]} ${pairedDevice.length}`),
    );
  });

  it('brings its connected headset, and takes it along when it is unplugged', async () => {
    expect(program.device('Morva Piro 55')).toMatchObject({
      parentDeviceId: dongle.deviceID,
      connectionType: enumDeviceConnectionType.BT,
    });
    commands.detach(dongle.deviceID);
    await program.quiet();
    expect(program.devices).toEqual([]);
    // The pairing outlasts the unplugging: the headset comes back under the new dongle, not the
    // old one.
    const again = await program.attach('nexo-400');
    expect(program.device('Morva Piro 55').parentDeviceId).toBe(again.deviceID);
  });

  it('finds headsets, pairs with one in place of the connected one, and forgets the old one', async () => {
    await dongle.searchNewDevicesAsync();
    await program.quiet();
    // Each result carries the count so far, and the end carries the total.
    expect(heard).toEqual(['SearchResult 1', 'SearchResult 2', 'SearchResult 3', 'SearchComplete 3']);

    // Drops the search events, so that the next comparison sees only the pairing.
    heard.length = 0;
    const [buds] = await dongle.getSearchDeviceListAsync();
    await dongle.connectNewDeviceAsync(buds.deviceName, buds.deviceBTAddr, false, false);
    await program.quiet();
    // The old headset goes before the new one comes. The list is told twice, first with the 2
    // known headsets and then with the new one as the third.
    expect(heard).toEqual([
      'HeadsetConnection false',
      'PairedDevices 2',
      'PairedDevices 3',
      'HeadsetConnection true',
    ]);
    expect(await dongle.getConnectedBTDeviceNameAsync()).toBe('Morva Piro Buds');
    expect(program.device('Morva Piro Buds').parentDeviceId).toBe(dongle.deviceID);
    expect(program.told).toContain('detach Morva Piro 55');

    const old = (await dongle.getPairingListAsync()).find(
      ({ deviceName }) => deviceName === 'Morva Piro 55',
    )!;
    // The old headset is no longer connected, so it can go: 3 entries become 2. The connected buds
    // are refused below.
    await dongle.clearPairedDeviceAsync(old.deviceName, old.deviceBTAddr, false, false);
    expect(await dongle.getPairingListAsync()).toHaveLength(2);
    await expect(dongle.clearPairedDeviceAsync('', buds.deviceBTAddr, true, false)).rejects.toMatchObject({
      code: enumAPIReturnCode.CannotClear_DeviceConnected,
    });
  });

  it('keeps a headset that is plugged in, too; both connections are one device', async () => {
    const wireless = program.device('Morva Piro 55');
    const wired = await program.attach('piro-55');
    expect(wired).toMatchObject({ parentDeviceId: undefined, connectionType: enumDeviceConnectionType.USB });
    expect(await dongle.getConnectedBTDeviceNameAsync()).toBe('Morva Piro 55');
    expect(wireless.parentDeviceId).toBe(dongle.deviceID);
    const { settingInfo } = await wired.getSettingsAsync();
    // A setting that restarts the device would reject the write with Device_Rebooted, so one
    // without restart is picked, with a list of values to choose from.
    const row = settingInfo.find(
      ({ isDeviceRestart, listKeyValue }) => !isDeviceRestart && listKeyValue?.length,
    )!;
    // It has to differ from the current value, or reading it back would prove nothing.
    const value = row.listKeyValue!.find(({ key }) => key !== row.currValue)!.key;
    await wired.setSettingsAsync({ settingInfo: [{ ...row, currValue: value }] });
    // Written over USB and read over Bluetooth: both objects share one set of settings.
    expect((await wireless.getSettingAsync(row.guid)).settingInfo[0].currValue).toBe(value);
  });
});

describe('DECT pairing by cable', () => {
  // Each row gives the way the pairing ends, the battery level that the base tells, and the
  // primary headset afterwards. 77 goes with success and 0 with failure. 'attach' and 'silence'
  // both tell no level, so only the name and the parent set them apart.
  it.each([
    ['attach', undefined, 'Morva Corda 75'],
    ['battery event', 77, 'Morva Corda 75'],
    ['failure event', 0, ''],
    ['silence', undefined, ''],
  ] as const)('ends with %s', async (cabledPairing, batteryTold, primary) => {
    const base = await program.attach('nexo-dect', { parts: { dectBase: { cabledPairing } } });
    const headset = await program.attach('corda-75');
    let told: number | undefined;
    base.on('onBatteryStatusUpdate', (percent) => (told = percent));

    // The base opens the pairing and gives its key, the headset takes the key, and only then does
    // the headset start.
    await base.triggerDECTPairingSecureAsync();
    await headset.setDECTPairingKeyAsync(await base.getDECTPairingKeyAsync());
    await headset.triggerDECTPairingSecureAsync();
    await program.quiet();

    expect(told).toBe(batteryTold);
    expect(await base.getConnectedHeadsetNamesAsync(true, { primary: true })).toEqual({ primary });
    // After a battery event the base names the headset as connected, yet the headset doesn't
    // appear behind it.
    const isBehindBase = program.device('Morva Corda 75').parentDeviceId === base.deviceID;
    expect(isBehindBase).toBe(cabledPairing === 'attach');
  });

  it('needs a DECT headset with the key of a base', async () => {
    const other = await program.attach('altus-75');
    await expect(other.setDECTPairingKeyAsync(0)).rejects.toMatchObject({
      code: enumAPIReturnCode.Not_Supported,
    });
    const headset = await program.attach('corda-75');
    // The headset takes any key at first; without a base that has it, the failure shows only when
    // pairing starts.
    await headset.setDECTPairingKeyAsync(0);
    await expect(headset.triggerDECTPairingSecureAsync()).rejects.toMatchObject({
      code: enumAPIReturnCode.Device_BadState,
    });
  });
});
