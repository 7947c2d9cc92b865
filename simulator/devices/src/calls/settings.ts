import { enumAPIReturnCode } from '@shared/models/sdk-enums';
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import { accepts, describeSetting, type DeviceSettings } from '../settings';

export const settingsCalls = {
  getSettingsAsync: (device: SimulatedDevice): DeviceSettings => ({
    errStatus: enumAPIReturnCode.Return_Ok,
    settingInfo: readSettings(device),
  }),

  getSettingAsync: (device: SimulatedDevice, guid: string): DeviceSettings => {
    const settingInfo = readSettings(device).filter((setting) => setting.guid === guid);
    const found = settingInfo.length > 0;
    return { errStatus: enumAPIReturnCode[found ? 'Return_Ok' : 'Not_Supported'], settingInfo };
  },

  /** All rows or none. A write that makes the device restart fails with `Device_Rebooted`. */
  setSettingsAsync: (device: SimulatedDevice, { settingInfo }: DeviceSettings): DeviceSettings => {
    const known = new Map(readSettings(device).map((setting) => [setting.guid, setting]));
    const changed = settingInfo.filter(({ guid, currValue }) => {
      const setting = known.get(guid);
      if (!setting) throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
      if (!accepts(setting, currValue)) throw new Refusal(enumAPIReturnCode.Device_WriteFail);
      return setting.currValue !== currValue;
    });
    for (const { guid, currValue } of changed) device.state.values[guid] = currValue;
    if (changed.some(({ guid }) => known.get(guid)!.isDeviceRestart)) {
      device.restart();
      throw new Refusal(enumAPIReturnCode.Device_Rebooted);
    }
    return { errStatus: enumAPIReturnCode.Return_Ok, settingInfo: [] };
  },
};

function readSettings(device: SimulatedDevice) {
  return device.model.settings.map((row) =>
    describeSetting(row, device.state.values[row.guid] ?? row.value ?? (row.options ? 0 : '')),
  );
}
