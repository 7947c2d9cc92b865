/*
 * Builds the operations that read, write and reset the settings of a device found by its id. Reads
 * ask the device straight away, while the writes and the reset take their place in
 * `devices.inTurn`. Operations on a single setting read the whole list, pick the row by guid and
 * hand a changed copy to the device. Failures surface differently: a write resolves with a result
 * code, a reset rejects with one, and a detail read resolves with undefined.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import {
  type MorvaDeviceSetting,
  deviceSettingGuids,
  enumAPIReturnCode,
  enumDeviceFeature,
  enumWizardMode,
} from '@shared/models';

import { codeOf } from '../../helpers/failures';
import { inTimeOrFail } from '../../helpers/time';
import { type LoggingService } from '../logging/logging.service';
import { type AttachedDevices, SOURCE } from './attached-devices';
import { ask, codeOnly, operationsOf, tell } from './device-calls';
import { type IdentityOperations } from './identity';
import { withoutPasswords } from './passwords';

const { Return_Ok, Not_Supported, Device_WriteFail, Device_Rebooted, Device_Rebooted_May_Need_Reconnect } =
  enumAPIReturnCode;

/** So long a device may take to store its new name. */
const NAME_MS = 10_000;

/** Reading, writing and restoring settings. What changes them waits for the change before it. */
export function settingsOperations(
  devices: AttachedDevices,
  logging: Pick<LoggingService, 'info' | 'debug'>,
  { isDectDongle }: Pick<IdentityOperations, 'isDectDongle'>,
) {
  // `codeOnly` makes these calls reject with the bare result code instead of an object with code
  // and message.
  const wizard = operationsOf(devices, {
    getWizardMode: ask('getWizardModeAsync', codeOnly),
    setWizardMode: tell('setWizardModeAsync', codeOnly),
    rebootDevice: tell('rebootDeviceAsync', codeOnly),
  });

  /** A device that still waits for its first-use wizard ignores settings. Tells whether it has to be rebooted now. */
  async function leaveWizard(device: DeviceType, id: string): Promise<boolean> {
    // Without the feature there is no wizard to ask about, so the later write needs no reboot.
    if (!(await device.isFeatureSupportedAsync(enumDeviceFeature.FullWizardMode))) return false;
    let inWizard = false;
    try {
      inWizard = (await wizard.getWizardMode(id)) !== enumWizardMode.NO_WIZARD;
      // `inWizard` is already true when this call is made, so the reboot still follows if leaving
      // the wizard fails. If reading the mode fails, it stays false and there is no reboot.
      if (inWizard) await wizard.setWizardMode(id, enumWizardMode.NO_WIZARD);
    } catch (error) {
      // Logged but not thrown: the settings are written even when the wizard could not be asked or
      // left.
      devices.logError('setDeviceSettings -> getWizardMode', device, error);
    }
    return inWizard;
  }

  async function disconnectDongleBluetoothDevices(dongle: DeviceType): Promise<void> {
    if (!dongle.isDongleDevice || (await isDectDongle(dongle))) return;
    try {
      await dongle.disconnectBTDeviceAsync();
    } catch (error) {
      devices.logError('disconnectDongleBluetoothDevices', dongle, error);
      // The error is logged above, so the rejection carries no reason. It still has to reject,
      // because that is what keeps `restoreDefaultSettings` from going on to the reset.
      throw undefined;
    }
  }

  // The methods call each other through this constant and not through `this`, so they keep working
  // after being copied into another object.
  const operations = {
    ...wizard,
    disconnectDongleBluetoothDevices,

    async getDeviceSettings(id: string): Promise<MorvaDeviceSetting[]> {
      logging.debug(SOURCE, 'getDeviceSettings', 'enter with args', `deviceID: ${id}`);
      const device = devices.get(id);
      try {
        const { settingInfo } = await device.getSettingsAsync();
        logging.debug(SOURCE, 'getDeviceSettings', `deviceID: ${id}`, `${settingInfo.length} settings`);
        return settingInfo;
      } catch (error) {
        if (codeOf(error) === Not_Supported) return []; // it has none
        devices.logError('getDeviceSettings', device, error);
        throw error;
      }
    },

    async getDeviceSettingDetails(id: string, guid: string): Promise<MorvaDeviceSetting[] | undefined> {
      // Outside the `try`, so an unknown id rejects, whereas a device that fails to answer gives
      // undefined.
      const device = devices.get(id, 'No device available with id: ');
      try {
        return (await device.getSettingAsync(guid)).settingInfo;
      } catch (error) {
        devices.logError('getDeviceSettingDetails', device, error);
        return undefined;
      }
    },

    /** Resolves with the result code of the write. It rejects only when the device can't be asked anything. */
    async setDeviceSettings(id: string, rows: MorvaDeviceSetting[], _isManaged = false): Promise<number> {
      const device = devices.get(id, 'no device found with id ');
      return devices.inTurn(device, async (end) => {
        const needsReboot = await leaveWizard(device, id);
        // `leaveWizard` swallows its errors, so a turn that ended meanwhile is noticed here,
        // before anything is written. Standing outside the `try`, this rejects instead of becoming
        // a result code.
        end.throwIfAborted();
        try {
          await device.setSettingsAsync({ errStatus: Return_Ok, settingInfo: rows });
          // The device gets the rows as they came; the log gets what `withoutPasswords` returns.
          const loggable = withoutPasswords(rows);
          logging.info(SOURCE, 'setSettings', `changed settings for device ${id}`, loggable);
          if (!needsReboot) return Return_Ok;
          // The reboot comes after the write, and success is then reported as `Device_Rebooted`
          // instead of `Return_Ok`.
          await device.rebootDeviceAsync();
          return Device_Rebooted;
        } catch (error) {
          // An error without a code counts as `Device_WriteFail`. A failed reboot also lands here,
          // although the settings were written by then. `Device_Rebooted` may arrive as an error
          // too; it is handed on without an entry in the error log.
          const code = codeOf(error) ?? Device_WriteFail;
          if (code !== Device_Rebooted) devices.logError('setSettings', device, error);
          return code;
        }
      });
    },

    async getDeviceSetting(id: string, guid: string): Promise<MorvaDeviceSetting> {
      const row = (await operations.getDeviceSettings(id)).find((setting) => setting.guid === guid);
      // A device without settings yields an empty list, so it ends here as well, with a rejection
      // that has no reason.
      if (!row) throw undefined;
      return row;
    },

    async setDeviceSetting(
      id: string,
      guid: string,
      value: MorvaDeviceSetting['currValue'],
    ): Promise<number> {
      const row = await operations.getDeviceSetting(id, guid);
      // Only `currValue` is replaced; the other fields go back as they were read, before this
      // write got its turn.
      return operations.setDeviceSettings(id, [{ ...row, currValue: value }]);
    },

    async setDeviceBlueToothName(id: string, name: string) {
      const row = await operations.getDeviceSetting(id, deviceSettingGuids.DEVICE_BT_NAME);
      const device = devices.find(id);
      // The read above already rejects for an unknown id; this catches a device that went away
      // during the read.
      if (!device) throw new Error('no device detected');
      // Unlike `setDeviceSettings`, this resolves with nothing and rejects when the write fails or
      // takes longer than `NAME_MS`.
      return devices.inTurn(device, async () => {
        const writing = device.setSettingsAsync({ settingInfo: [{ ...row, currValue: name }] });
        // The user can try again, which mustn't wait for a device that has lost the first attempt.
        await inTimeOrFail(NAME_MS, writing, 'The device took no name');
      });
    },

    /** Both codes that it resolves with mean that the device was reset and restarts. */
    async restoreDefaultSettings(id: string): Promise<number> {
      logging.debug('device.service', 'restoreDefaultSettings', 'enter with args deviceID', id);
      const device = devices.get(id);
      return devices.inTurn(device, async (end) => {
        try {
          await disconnectDongleBluetoothDevices(device);
          // Disconnecting can outlast the turn; a reset must not start after that.
          end.throwIfAborted();
          await device.resetSettingsAsync();
          return Device_Rebooted;
        } catch (error) {
          const code = codeOf(error);
          const restarts = code === Device_Rebooted || code === Device_Rebooted_May_Need_Reconnect;
          // A restart can cut off the answer to the reset, so these two codes count as success
          // although they arrive as errors.
          if (restarts) return code;
          devices.logError('restoreDefaultSettings', device, error);
          throw code;
        }
      });
    },
  };
  return operations;
}
