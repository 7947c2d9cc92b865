import { deviceSettingGuids, type ManagedSetting } from '@shared/models';
import { type DevicesService } from '../services/devices/devices.service';
import { type ManagedDevices } from '../services/managed-devices/managed-devices.service';
import { isPassword } from '../services/zor-devices/passwords';

// Pages lock what is prescribed for a device, but what they send is no proof of that.

export interface PrescribingServices {
  devices: Pick<DevicesService, 'getDevice'>;
  managedDevices: Pick<ManagedDevices, 'getManagedDeviceSettings' | 'getManagedHybridSettings'>;
}

/** For the rows of the device, and for those that the program carries out. */
export function prescribedFor({ devices, managedDevices }: PrescribingServices, deviceId: string) {
  const device = devices.getDevice(deviceId);
  return {
    own: device ? managedDevices.getManagedDeviceSettings(device) : [],
    hybrid: device ? managedDevices.getManagedHybridSettings(device) : [],
  };
}

export const isPrescribed = (
  services: PrescribingServices,
  deviceId: string,
  isChanged: (setting: string) => boolean,
): boolean => {
  const { own, hybrid } = prescribedFor(services, deviceId);
  return [...own, ...hybrid].some(({ id }) => isChanged(id));
};

export function refusePrescribed(services: PrescribingServices, deviceId: string, setting: string): void {
  if (isPrescribed(services, deviceId, (id) => id === setting)) throw new Error(`${setting} is prescribed`);
}

/** A new password doesn't say by which of the device's settings it is prescribed. */
export async function refusePassword(
  services: PrescribingServices & { devices: Pick<DevicesService, 'getDeviceSettings'> },
  deviceId: string,
): Promise<void> {
  if (!prescribedFor(services, deviceId).own.length) return;
  const rows = await services.devices.getDeviceSettings(deviceId);
  for (const { guid } of rows.filter(isPassword)) refusePrescribed(services, deviceId, guid);
}

/** For whatever switches the remote management of a device on. */
export function refuseManagement(services: PrescribingServices, deviceId: string): void {
  if (prescribedFor(services, deviceId).own.some(isSwitched(deviceSettingGuids.ONDRIX_MANAGEMENT, 0)))
    throw new Error('The management of the device is prescribed to be off');
}

/** For whatever connects a device to a Wi-Fi, which also switches its Ethernet off. */
export function refuseWlan(services: PrescribingServices, deviceId: string): void {
  const { own } = prescribedFor(services, deviceId);
  const { WLAN_CONNECTION, ETHERNET_CONNECTION } = deviceSettingGuids;
  if (own.some(isSwitched(WLAN_CONNECTION, 0)) || own.some(isSwitched(ETHERNET_CONNECTION, 1)))
    throw new Error('The device is prescribed to use no Wi-Fi');
}

const isSwitched =
  (guid: deviceSettingGuids, to: 0 | 1) =>
  ({ id, value }: ManagedSetting): boolean =>
    id === guid && parseInt(value, 16) === to;
