import { enumAPIReturnCode } from '@shared/models/sdk-enums';
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';

export interface Firmware {
  version: string;
  /** Version of the device behind this one; without it the device knows no version bundle. */
  child?: string;
  /** Left there by an update that didn't end. */
  isInUpdateMode?: boolean;
}

export const firmwareCalls = {
  getFirmwareVersionAsync: (device: SimulatedDevice) => device.state.firmware.version,

  getFirmwareVersionBundleAsync: ({ state: { firmware } }: SimulatedDevice) => {
    if (firmware.child === undefined) throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
    return { parent: firmware.version, child: firmware.child };
  },
};
