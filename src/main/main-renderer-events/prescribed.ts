import { deviceSettingGuids, type ManagedSetting } from '@shared/models';
import { type DevicesService } from '../services/devices/devices.service';
import { type ManagedDevices } from '../services/managed-devices/managed-devices.service';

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

/** For whatever switches the remote management of a device on. */
export function refuseManagement(services: PrescribingServices, deviceId: string): void {
  const isOff = ({ id, value }: ManagedSetting) =>
    id === deviceSettingGuids.ONDRIX_MANAGEMENT && parseInt(value, 16) === 0;
  if (prescribedFor(services, deviceId).own.some(isOff))
    throw new Error('The management of the device is prescribed to be off');
}
