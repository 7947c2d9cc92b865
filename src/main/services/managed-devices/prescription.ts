import {
  type DeviceIdentification,
  deviceSettingGuids,
  type ManagedDevice,
  type ManagedSetting,
  type SerializedDevice,
} from '@shared/models';

/** A device that doesn't tell its variant counts as any. */
export const isOfModel = (model: DeviceIdentification, productId: number, variant: string): boolean =>
  model.pid === productId && (!variant || model.variantType === variant);

/** What pages lock besides a setting itself depends on these values. */
const toldToPages: readonly string[] = [
  deviceSettingGuids.ONDRIX_MANAGEMENT,
  deviceSettingGuids.ETHERNET_CONNECTION,
  deviceSettingGuids.WLAN_CONNECTION,
];

/** Pages have to know what is prescribed, not how: it may be a password. */
export const forPages = (settings: readonly ManagedSetting[]): ManagedSetting[] =>
  settings.map(({ id, value }) => ({ id, value: toldToPages.includes(id) ? value : '' }));

/** What the package prescribes for a model. */
export const findPrescription = (
  managedDevices: readonly ManagedDevice[],
  { productId, variant }: { productId: number; variant: string },
): ManagedDevice | undefined =>
  managedDevices.find((entry) =>
    [entry, ...entry.variantIdentifications].some((model) => isOfModel(model, productId, variant)),
  );

/**
 * What is in force for a device. Settings are prescribed together with the firmware that knows them, and only where no
 * other service manages the device.
 */
export function findPrescriptionInForce(
  managedDevices: readonly ManagedDevice[],
  device: Pick<
    SerializedDevice,
    'productId' | 'variant' | 'firmwareVersion' | 'isRemoteMorvaPlusManagementEnabled'
  >,
): ManagedDevice | undefined {
  const prescription = findPrescription(managedDevices, device);
  if (device.isRemoteMorvaPlusManagementEnabled) return undefined;
  return prescription?.firmwareVersion === device.firmwareVersion?.self ? prescription : undefined;
}
