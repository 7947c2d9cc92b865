/*
 * Answers the calls that read, write and reset a device's settings, along with its wizard mode and
 * password. Reads build their rows from device.describeSettings(), writes go to
 * device.state.values by guid. A refusal can come after the work is done: a write or reset that
 * restarts the device may throw although the new state is in place.
 */
import { factoryState, type SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import { accepts, type DeviceSettings, type SettingWrites } from '../settings';
import { enumAPIReturnCode, type enumWizardMode } from '../vocabulary';

export const settingsCalls = {
  getSettingsAsync: (device: SimulatedDevice): DeviceSettings => ({
    errStatus: enumAPIReturnCode.Return_Ok,
    settingInfo: device.describeSettings(),
  }),

  getSettingAsync: (device: SimulatedDevice, guid: string): DeviceSettings => {
    // An unknown guid throws nothing: the answer is an empty list with Not_Supported as its
    // status.
    const settingInfo = device.describeSettings().filter((setting) => setting.guid === guid);
    const found = settingInfo.length > 0;
    return { errStatus: enumAPIReturnCode[found ? 'Return_Ok' : 'Not_Supported'], settingInfo };
  },

  /** All rows or none. A write that makes the device restart fails with `Device_Rebooted`. */
  setSettingsAsync: (device: SimulatedDevice, { settingInfo }: SettingWrites): DeviceSettings => {
    const known = new Map(device.describeSettings().map((setting) => [setting.guid, setting]));
    // All rows are checked here before the first is written, so a refusal leaves the state
    // untouched. Rows that keep their value drop out and can't cause a restart.
    const changed = settingInfo.filter(({ guid, currValue }) => {
      const setting = known.get(guid);
      if (!setting) throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
      if (!accepts(setting, currValue)) throw new Refusal(enumAPIReturnCode.Device_WriteFail);
      return setting.currValue !== currValue;
    });
    for (const { guid, currValue } of changed) device.state.values[guid] = currValue;
    // One such row among the changed ones is enough. The values are already written, so they hold
    // after the restart.
    if (changed.some(({ guid }) => known.get(guid)!.isDeviceRestart)) {
      device.restart();
      throw new Refusal(enumAPIReturnCode.Device_Rebooted);
    }
    return { errStatus: enumAPIReturnCode.Return_Ok, settingInfo: [] };
  },

  getFailedSettingNamesAsync: (): string[] => [],
  isFactoryResetSupportedAsync: (device: SimulatedDevice) => device.has('FactoryReset'),

  resetSettingsAsync: (device: SimulatedDevice): void => {
    if (!device.has('FactoryReset')) throw new Refusal(enumAPIReturnCode.No_FactorySupported);
    // Taken out before the state is replaced: firmware and battery charge aren't settings and
    // survive the reset.
    const { firmware, battery } = device.state;
    device.state = { ...factoryState(device.model), firmware, ...(battery && { battery }) };
    device.restart();
    // The reset is complete by now; the refusal only tells the caller that the connection may be
    // lost.
    if (device.has('WarmResetRequiresReconnection')) {
      throw new Refusal(enumAPIReturnCode.Device_Rebooted_May_Need_Reconnect);
    }
  },

  getWizardModeAsync: (device: SimulatedDevice) => device.part('wizardMode'),
  setWizardModeAsync: (device: SimulatedDevice, mode: enumWizardMode): void => {
    device.part('wizardMode');
    device.state.wizardMode = mode;
  },

  // Reads the state directly, so a device without a password part answers false. Setting an empty
  // password lifts the protection.
  isSettingProtectionEnabledAsync: ({ state }: SimulatedDevice) => Boolean(state.password?.text),
  getPasswordProvisioningAsync: (device: SimulatedDevice) => device.part('password').text,
  setPasswordProvisioningAsync: (device: SimulatedDevice, text: string): void => {
    device.part('password').text = text;
  },
};
