import { type Signal, computed, inject, resource } from '@angular/core';
import { DeviceManagementEvents, EventsDescriptorDevice, ManagedDevicesEvents } from '@shared/events';
import {
  type ManagedSetting,
  type SerializedDevice,
  deviceSettingGuids,
  enumNetworkInterface,
} from '@shared/models';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';

/** Ids of the settings that users can't change: those of the device, and those that the program carries out for it. */
export interface LockedRows {
  readonly own: readonly string[];
  readonly hybrid: readonly string[];
  /** Networks that the device must not be connected to. */
  readonly networks: readonly enumNetworkInterface[];
}

const none: LockedRows = { own: [], hybrid: [], networks: [] };

/**
 * For a constructor: what the organisation has locked of the device's settings. It may come while the device is already
 * shown, and has reached the device then. A window learns late which device it serves.
 */
export function lockedRowsOf(
  device: () => Pick<SerializedDevice, 'deviceId'> | undefined,
): Signal<LockedRows> {
  const ipc = inject(IpcWrapperService);
  const locked = resource({
    params: () => device()?.deviceId,
    loader: ({ params: deviceId }) => readLockedRows(ipc, deviceId),
  });
  onPrescribed(device, () => void locked.reload());
  return computed(() => (locked.hasValue() ? locked.value() : none));
}

/** For a constructor: something else may be prescribed for the device, and has reached it. */
export function onPrescribed(
  device: () => Pick<SerializedDevice, 'deviceId'> | undefined,
  listener: () => void,
): void {
  inject(IpcWrapperService).on(
    ManagedDevicesEvents.UpdateManagedDeviceSettingsComplete,
    (_everywhere, deviceId) => {
      if (!deviceId || deviceId === device()?.deviceId) listener();
    },
  );
}

async function readLockedRows(ipc: IpcWrapperService, deviceId: string): Promise<LockedRows> {
  const device = { deviceId };
  const [own, hybrid] = await Promise.all([
    ipc.invoke(EventsDescriptorDevice.GetManagedDeviceSettings, device),
    ipc.invoke(DeviceManagementEvents.GetManagedDeviceHybridSettings, device),
  ]);
  // The address of a management service switches the management on.
  const address =
    switchIn(own, deviceSettingGuids.ONDRIX_MANAGEMENT) === 0 ? [deviceSettingGuids.ONDRIX_URL] : [];
  return {
    own: [...own.map(({ id }) => id), ...address],
    hybrid: hybrid.map(({ id }) => id),
    networks: lockedNetworks(own),
  };
}

/** A device is on one network at a time, and prefers its cable. */
function lockedNetworks(own: readonly ManagedSetting[]): enumNetworkInterface[] {
  const ethernet = switchIn(own, deviceSettingGuids.ETHERNET_CONNECTION);
  const wlan = switchIn(own, deviceSettingGuids.WLAN_CONNECTION);
  const isEthernetLocked = ethernet === 0 || (ethernet !== 1 && wlan === 1);
  const isWlanLocked = wlan === 0 || ethernet === 1;
  return [
    ...(isEthernetLocked ? [enumNetworkInterface.ETHERNET] : []),
    ...(isWlanLocked ? [enumNetworkInterface.WLAN] : []),
  ];
}

/** 1 is on, 0 is off; not a number where nothing is prescribed. */
const switchIn = (own: readonly ManagedSetting[], guid: deviceSettingGuids): number =>
  parseInt(own.find(({ id }) => id === guid)?.value ?? '', 16);
