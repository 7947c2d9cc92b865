import { appSettingKeys, type DeviceFirmware, type MorvaAppSetting, PostponeReason } from '@shared/models';
import { type Clock, inTime } from '../../helpers/time';
import { type DeviceActivityService } from '../devices/device-activity.service';
import { type DevicesService } from '../devices/devices.service';

/** A device that is silent for so long is left alone for now. */
const BATTERY_MS = 15_000;

interface Surroundings {
  readonly devices: Pick<DevicesService, 'getBatteryStatus'>;
  readonly deviceActivity: Pick<DeviceActivityService, 'isDeviceBusy'>;
  readonly power: { isComputerOnBatteryPower(): boolean };
  readonly appSettings: { getSetting(key: string): Pick<MorvaAppSetting, 'value'> | undefined };
}

/** What speaks against updating a device right now if nobody has asked for it, and lies in the device or its power. */
export async function findReasonToWait(
  { deviceId, isBatteryTooLowToUpdate }: DeviceFirmware,
  { devices, deviceActivity, power, appSettings }: Surroundings,
  clock: Clock,
): Promise<PostponeReason | undefined> {
  const question = devices.getBatteryStatus(deviceId).catch(() => null); // it has none
  const battery = await inTime(BATTERY_MS, question, 'no answer' as const, clock);
  // Whoever begins to use the device during the first question counts, too.
  if (battery === 'no answer' || (await deviceActivity.isDeviceBusy(deviceId)))
    return PostponeReason.DeviceBusy;

  if (isBatteryTooLowToUpdate || (battery?.isBatteryLow && !battery.isCharging))
    return PostponeReason.DeviceNoEnoughBattery;

  const needsPower = appSettings.getSetting(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_OnlyOnPower)?.value;
  return needsPower && power.isComputerOnBatteryPower() ? PostponeReason.PcOnBattery : undefined;
}
