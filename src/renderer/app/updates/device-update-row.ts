import {
  type DeviceFirmware,
  type FirmwareSchedule,
  type SerializedDevice,
  UNKNOWN_FIRMWARE,
} from '@shared/models';

const shownOfDevice = [
  'customName',
  'showOverTheAirUpdateNotSupported',
  'connectionType',
  'isDeviceBluetoothNative',
  'isDeviceBluetoothNativeLowEnergy',
  'isRemoteMorvaPlusManagementEnabled',
  'isAndroidVideoBar',
] as const satisfies (keyof SerializedDevice)[];

/** A device as the updates page shows it: its firmware, its planned update and what it is like right now. */
export type DeviceUpdateRow = Omit<DeviceFirmware, (typeof shownOfDevice)[number]> &
  Partial<Pick<SerializedDevice, (typeof shownOfDevice)[number]>> &
  Partial<Pick<FirmwareSchedule, 'firstScheduleUpdate'>> & { firmwareUpdateAt?: Date };

/** In the order of all lists: the newest device comes first. */
export function toRows(
  firmware: readonly DeviceFirmware[],
  schedules: readonly FirmwareSchedule[],
  devices: readonly SerializedDevice[],
): DeviceUpdateRow[] {
  const placeOf = ({ deviceId }: { deviceId: string }) =>
    devices.findIndex((device) => device.deviceId === deviceId);
  return firmware
    .toSorted((one, other) => placeOf(other) - placeOf(one))
    .map((record) => {
      const device = devices.find(({ deviceId }) => deviceId === record.deviceId);
      const schedule = schedules.find(({ serialNumber }) => serialNumber === record.serialNumber);
      return {
        ...record,
        ...Object.fromEntries(shownOfDevice.map((field) => [field, device?.[field]])),
        firmwareUpdateAt: schedule?.updateAt,
        firstScheduleUpdate: schedule?.firstScheduleUpdate,
      };
    });
}

/** One firmware of a device; a base and its headset have one each. */
export interface InstalledFirmware {
  readonly part: '' | ' (base)' | ' (headset)';
  readonly current: string | undefined;
  /** What an update would install, and who says so. */
  readonly offer?: { readonly from: 'Required' | 'Available'; readonly version: string };
}

export function installedFirmware(row: DeviceUpdateRow): InstalledFirmware[] {
  const { currentFirmVer: current, requiredFirmVer: required, latestFirmVer: latest } = row;
  const firmware = (part: InstalledFirmware['part'], key: 'self' | 'child'): InstalledFirmware => {
    const target = row.isFirmwareOndrixManaged
      ? ({ from: 'Required', version: required?.[key] ?? '' } as const)
      : ({ from: 'Available', version: latest?.[key] ?? '' } as const);
    const isOffered = !!current?.[key] && !!latest?.[key] && current[key] !== target.version;
    const version = current?.[key] === UNKNOWN_FIRMWARE ? 'not currently known' : current?.[key];
    return { part, current: version, offer: isOffered ? target : undefined };
  };
  if (!current?.child || row.isInFirmwareUpdateMode) return [firmware('', 'self')];
  return [firmware(' (base)', 'self'), firmware(' (headset)', 'child')];
}

/** Whether a click brings the device up to date, or back from a failed update. */
export const isDeviceCanBeAutomaticallyUpdated = (row: DeviceUpdateRow, isOnline: boolean): boolean =>
  row.isInFirmwareUpdateMode
    ? isOnline && row.isAutomaticRecoveryPossible && !row.mustBeManuallyUpdated
    : row.isUpdateRequired;

/** The device is left in update mode, and only the user can help it out. */
export const isDeviceMustBeManuallyRecovered = (row: DeviceUpdateRow, isOnline: boolean): boolean =>
  row.isInFirmwareUpdateMode && !isDeviceCanBeAutomaticallyUpdated(row, isOnline);

export const isUpToDate = (row: DeviceUpdateRow): boolean =>
  !!row.currentFirmVer?.self &&
  row.currentFirmVer.self !== UNKNOWN_FIRMWARE &&
  !!(row.latestFirmVer ?? row.requiredFirmVer) &&
  !row.isUpdateRequired;

const needsNewerSystem = (row: DeviceUpdateRow, isWindows10OrEarlier: boolean): boolean =>
  !!row.isDeviceBluetoothNativeLowEnergy && isWindows10OrEarlier;

export const disableUpdateButton = (row: DeviceUpdateRow, isWindows10OrEarlier: boolean): boolean =>
  !!row.isDeviceBluetoothNative ||
  row.isBatteryTooLowToUpdate ||
  needsNewerSystem(row, isWindows10OrEarlier) ||
  !!row.isRemoteMorvaPlusManagementEnabled;

/** What an update control would do, or what keeps it from doing so. */
export function updateTooltip(
  row: DeviceUpdateRow,
  { isWindows10OrEarlier = false, isFromFile = false } = {},
): string {
  const { deviceName, isRemoteMorvaPlusManagementEnabled: isManagedRemotely } = row;
  if (needsNewerSystem(row, isWindows10OrEarlier))
    return 'Connect your Morva device to the computer using a Morva Bluetooth adapter or USB-C cable to start the update.';
  if (row.isBatteryTooLowToUpdate)
    return 'Before updating, charge your case and earbuds to a minimum of 50%.';
  if (row.isDeviceBluetoothNative)
    return 'Connect your device to the computer using a Morva Bluetooth adapter or USB cable to start the update.';
  if (isFromFile)
    return `Manually update the ${deviceName} using a Morva firmware file that you downloaded to your computer.`;
  if (row.isFirmwareOndrixManaged && !isManagedRemotely)
    return `Updates the ${deviceName} to the firmware version required by your organization.`;
  if (isManagedRemotely)
    return row.isInFirmwareUpdateMode
      ? 'Device recovery is managed in Morva Plus.'
      : 'Updates are managed in Morva Plus.';
  return `Updates firmware for ${deviceName}`;
}

/** @param updates that wait, the application's own among them */
export function getDevicesCountMessage(updates: number, devices: number): string {
  if (devices === 0) return 'Connect your Morva device to get started.';
  if (updates === 0) return 'All devices are up to date';
  return updates === 1 ? '1 update is available' : `${updates} updates are available`;
}
