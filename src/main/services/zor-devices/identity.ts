import type { DeviceType } from '@ostrel/morva-sdk';
import {
  type FirmwareComponentVersion,
  enumDeviceFeature,
  enumDeviceProperty,
  enumSubDevice,
} from '@shared/models';

import { type AttachedDevices } from './attached-devices';
import { answer, ask, failWith, operationsOf, passOn, rethrow } from './device-calls';

/** What a device is and what it can do. */
export function identityOperations(devices: AttachedDevices) {
  const device = operationsOf(devices, {
    getDeviceCustomName: ask('getUserDefinedDeviceNameAsync', passOn),
    getDeviceSerialNumber: ask('getSerialNumberAsync', answer('')),
    getDevicePanicCodes: ask('getPanicsAsync', answer([])),
    isFeatureSupported: ask('isFeatureSupportedAsync', answer(false)),
    isFactoryResetSupported: ask('isFactoryResetSupportedAsync', failWith(false)),
    isSettingProtectionEnabled: ask('isSettingProtectionEnabledAsync', failWith(false)),
    getImagePath: ask('getImagePathAsync', failWith('')),
    getImageThumbnailPath: ask('getImageThumbnailPathAsync', failWith('')),
    getDeviceNamedAsset: ask('getNamedAssetAsync', rethrow),
  });

  return {
    ...device,

    getDeviceInfo: ({ deviceName, productID, vendorID }: DeviceType) => ({
      deviceName,
      productId: productID,
      vendorId: vendorID,
    }),

    async isDectDongle(dongle: DeviceType): Promise<boolean> {
      if (!dongle.isDongleDevice) return false;
      try {
        return (
          (await dongle.isFeatureSupportedAsync(enumDeviceFeature.DECTBasicPairing)) &&
          (await dongle.isFeatureSupportedAsync(enumDeviceFeature.DECTSecurePairing))
        );
      } catch {
        return false;
      }
    },

    /** Only a DECT headset takes a pairing key. Key 0 starts no pairing and leaves the present one alone. */
    async isDectHeadset(id: string): Promise<boolean> {
      const headset = devices.find(id);
      if (!headset) throw new Error(`Device with ID ${id} was not found`);
      try {
        await headset.setDECTPairingKeyAsync(0);
        return true;
      } catch {
        return false;
      }
    },

    async getTunePackVersion(headset: DeviceType): Promise<FirmwareComponentVersion | undefined> {
      try {
        const version = await headset.getSubDevicePropertyAsync(
          enumSubDevice.PRIMARY_HEADSET,
          enumDeviceProperty.FWVERSION_TUNEPACK,
        );
        return version ? { type: 'headset|none|tunepack', version } : undefined;
      } catch {
        return undefined;
      }
    },

    /** From now on the device tells what happens on it ("onDevLogEvent"). */
    async enableDevLog(id: string): Promise<void> {
      await devices.get(id).enableDevLogAsync(true);
    },

    async enableFirmwareLock(_id: string, _enable: boolean): Promise<never> {
      throw 'Unsupported Wrapper API ';
    },
  };
}

export type IdentityOperations = ReturnType<typeof identityOperations>;
