import { type Signal, computed, inject, resource } from '@angular/core';
import { DeviceManagementEvents, EventsDescriptorDevice, ManagedDevicesEvents } from '@shared/events';
import { type ManagedSetting, type SerializedDevice, deviceSettingGuids } from '@shared/models';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';

/** Ids of the settings that users can't change: those of the device, and those that the program carries out for it. */
export interface LockedRows {
  readonly own: readonly string[];
  readonly hybrid: readonly string[];
}

const none: LockedRows = { own: [], hybrid: [] };

/**
 * For a constructor: what the organisation has locked of the device's settings. It may come while the device is already
 * shown, and has reached the device then. A window learns late which device it serves.
 */
export function lockedRowsOf(
  device: () => Pick<SerializedDevice, 'deviceId'> | undefined,
): Signal<LockedRows> {
  const ipc = inject(IpcWrapperService);
  const locked = resource({
    params: () => !!device() || undefined,
    loader: () => readLockedRows(ipc, device()!),
  });
  ipc.on(ManagedDevicesEvents.UpdateManagedDeviceSettingsComplete, () => void locked.reload());
  return computed(() => (locked.hasValue() ? locked.value() : none));
}

async function readLockedRows(
  ipc: IpcWrapperService,
  { deviceId }: Pick<SerializedDevice, 'deviceId'>,
): Promise<LockedRows> {
  const device = { deviceId };
  const [own, hybrid] = await Promise.all([
    ipc.invoke(EventsDescriptorDevice.GetManagedDeviceSettings, device),
    ipc.invoke(DeviceManagementEvents.GetManagedDeviceHybridSettings, device),
  ]);
  // The address of a management service switches the management on.
  const address = own.some(isManagementOff) ? [deviceSettingGuids.ONDRIX_URL] : [];
  return { own: [...own.map(({ id }) => id), ...address], hybrid: hybrid.map(({ id }) => id) };
}

const isManagementOff = ({ id, value }: ManagedSetting): boolean =>
  id === deviceSettingGuids.ONDRIX_MANAGEMENT && parseInt(value, 16) === 0;
