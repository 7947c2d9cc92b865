/*
 * Checks the functions behind the rows of the updates page: joining firmware, plans and devices,
 * the versions offered, the ways to recover a device, and the reasons that a button gives. Each
 * case starts from one default row and changes only the fields it is about.
 */
import { type DeviceFirmware, type FirmwareSchedule, type SerializedDevice } from '@shared/models';
import {
  type DeviceUpdateRow,
  isDeviceCanBeAutomaticallyUpdated,
  installedFirmware,
  disableUpdateButton,
  isDeviceMustBeManuallyRecovered,
  isUpToDate,
  toRows,
  updateTooltip,
} from './device-update-row';

/**
 * An empty `child` means no headset, so `installedFirmware` gives a single entry without '(base)'.
 */
const version = (self: string, child = '') => ({ self, child, components: [] });

/**
 * Three different versions, so that the number in an offer shows whether it came from the required
 * or the latest one.
 */
const row = (more: Partial<DeviceUpdateRow> = {}): DeviceUpdateRow =>
  ({
    deviceId: '1',
    serialNumber: 'A1',
    deviceName: 'Altus',
    currentFirmVer: version('1.0.0'),
    requiredFirmVer: version('2.0.0'),
    latestFirmVer: version('3.0.0'),
    isUpdateRequired: true,
    isInFirmwareUpdateMode: false,
    ...more,
  }) as DeviceUpdateRow;

it('lists the newest device first, with its plan and what it is like now', () => {
  // The devices stand at places 0 and 1, and the later place comes first, hence '2' before '1'.
  // Only S1 has a plan, which is found by serial number, not by device id.
  const firmware = ['1', '2'].map((id) => row({ deviceId: id, serialNumber: `S${id}` })) as DeviceFirmware[];
  const schedule = { serialNumber: 'S1', updateAt: new Date(5), firstScheduleUpdate: new Date(1) };
  const devices = [{ deviceId: '1', customName: 'Mine', isDeviceBluetoothNative: true }, { deviceId: '2' }];
  const rows = toRows(firmware, [schedule as FirmwareSchedule], devices as SerializedDevice[]);
  expect(rows.map(({ deviceId }) => deviceId)).toEqual(['2', '1']);
  expect(rows[1]).toMatchObject({
    customName: 'Mine',
    isDeviceBluetoothNative: true,
    firmwareUpdateAt: new Date(5),
    firstScheduleUpdate: new Date(1),
  });
});

it.each<[string, Partial<DeviceUpdateRow>, string[]]>([
  ['the newest version', {}, ['1.0.0 Available 3.0.0']],
  ['the required version', { isFirmwareOndrixManaged: true }, ['1.0.0 Required 2.0.0']],
  ['nothing to a device that has it', { currentFirmVer: version('3.0.0') }, ['3.0.0']],
  [
    'a version to a device that tells none',
    { currentFirmVer: version('0.0.0') },
    ['not currently known Available 3.0.0'],
  ],
  [
    'a version each to a base and its headset',
    { currentFirmVer: version('1.0.0', '5.0.0'), latestFirmVer: version('1.0.0', '6.0.0') },
    ['1.0.0 (base)', '5.0.0 (headset) Available 6.0.0'],
  ],
])('offers %s', (_what, more, expected) => {
  // `part` brings its own leading space, and the filter drops a missing offer, so that no space is
  // left at the end.
  const texts = installedFirmware(row(more)).map(({ current, part, offer }) =>
    [`${current}${part}`, offer && `${offer.from} ${offer.version}`].filter(Boolean).join(' '),
  );
  expect(texts).toEqual(expected);
});

it('calls no device up to date that tells no version', () => {
  // No update is required in either case, so the version alone makes the difference.
  const isKnown = (self: string) =>
    isUpToDate(row({ isUpdateRequired: false, currentFirmVer: version(self) }));
  expect([isKnown('3.0.0'), isKnown('0.0.0')]).toEqual([true, false]);
});

/**
 * Requires no update, which shows that in update mode the recovery fields decide instead.
 */
const stuck = { isInFirmwareUpdateMode: true, isAutomaticRecoveryPossible: true, isUpdateRequired: false };

it.each<[string, Partial<DeviceUpdateRow>, boolean, boolean, boolean]>([
  ['needs an update', {}, true, true, false],
  ['is stuck and has a release', stuck, true, true, false],
  ['is stuck and has none', { ...stuck, mustBeManuallyUpdated: true }, true, false, true],
  ['is stuck while there is no connection', stuck, false, false, true],
])('knows how to help a device that %s', (_what, more, isOnline, byClick, byHand) => {
  expect(isDeviceCanBeAutomaticallyUpdated(row(more), isOnline)).toBe(byClick);
  expect(isDeviceMustBeManuallyRecovered(row(more), isOnline)).toBe(byHand);
});

// Some rows have two reasons at once to fix which is told first: the cable before the battery, the
// battery before the adapter, and Morva Plus before the organization.
it.each<[Partial<DeviceUpdateRow>, boolean, string]>([
  [{}, false, 'Updates firmware for Altus'],
  [{ isFirmwareOndrixManaged: true }, false, 'required by your organization'],
  [{ isDeviceBluetoothNativeLowEnergy: true, isBatteryTooLowToUpdate: true }, true, 'USB-C cable'],
  [{ isDeviceBluetoothNative: true, isBatteryTooLowToUpdate: true }, true, 'charge your case'],
  [{ isDeviceBluetoothNative: true }, true, 'or USB cable'],
  [
    { isRemoteMorvaPlusManagementEnabled: true, isFirmwareOndrixManaged: true },
    true,
    'managed in Morva Plus',
  ],
])('says why: %j', (more, isDisabled, reason) => {
  // Both calls assume Windows 10 or earlier, without which the low energy row would give the
  // battery as its reason.
  expect(disableUpdateButton(row(more), true)).toBe(isDisabled);
  expect(updateTooltip(row(more), { isWindows10OrEarlier: true })).toContain(reason);
});
