import type { Desk } from '../desk';
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import { versionOfArchive } from '../resource-archive';
import type { FirmwareNews } from '../updater-mailbox';
import { enumAPIReturnCode } from '../vocabulary';

export interface Firmware {
  version: string;
  /** Version of the device behind this one; without it the device knows no version bundle. */
  child?: string;
  tunePack?: string;
  /** Left there by an update that didn't end. */
  isInUpdateMode?: boolean;
  /** Version of the description that the SDK holds of this device. */
  manifest?: string;
}

export const firmwareCalls = {
  getFirmwareVersionAsync: ({ state }: SimulatedDevice) => state.firmware.version,

  getFirmwareVersionBundleAsync: ({ state: { firmware } }: SimulatedDevice) => {
    if (firmware.child === undefined) throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
    return { parent: firmware.version, child: firmware.child };
  },

  getLocalManifestVersionAsync: ({ state }: SimulatedDevice) => state.firmware.manifest ?? '1',

  /** Of the archive only its version counts: what a simulated device can do stands in its data file. */
  preloadAttachedDeviceInfoAsync: async ({ state }: SimulatedDevice, archive: string): Promise<void> => {
    const version = await versionOfArchive(archive).catch(() => {
      throw new Refusal(enumAPIReturnCode.File_Not_Accessible);
    });
    if (version) state.firmware.manifest = version;
  },

  /** The SDK has no firmware files of its own: it may not use the network. */
  getFirmwareFilePathAsync: (_device: SimulatedDevice, _version: string): string => {
    throw new Refusal(enumAPIReturnCode.No_Information);
  },
};

/** Answers whether the device that the news are about is there. */
export function takeFirmwareNews(desk: Desk, { productID, serial, ...news }: FirmwareNews): boolean {
  const device = desk.attached
    .map((attached) => attached.device)
    .filter(({ model }) => model.productID === productID)
    // Without a number only a device in update mode can be meant, never a healthy one of the same kind.
    .find(({ model, state }) => (serial ? model.ESN === serial : state.firmware.isInUpdateMode));
  if (!device) return false;
  Object.assign(device.state.firmware, news);
  device.keep();
  device.restart();
  return true;
}
