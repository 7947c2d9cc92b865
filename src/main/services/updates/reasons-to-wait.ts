import { appSettingKeys, type DeviceFirmware, type MorvaAppSetting, PostponeReason } from '@shared/models';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DeviceActivityService } from '../devices/device-activity.service';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';

interface Surroundings {
  readonly devices: Pick<DevicesService, 'getBatteryStatus'>;
  readonly deviceActivity: Pick<DeviceActivityService, 'isDeviceBusy'>;
  readonly power: { isComputerOnBatteryPower(): boolean };
  readonly appSettings: { getSetting(key: string): Pick<MorvaAppSetting, 'value'> | undefined };
  readonly logging: Pick<LoggingService, 'error'>;
}

/** Whether the device is connected in a way that carries no firmware. */
export const needsAnotherConnection = (
  device: DeviceAdapter,
  { isWindows10OrEarlier }: { readonly isWindows10OrEarlier: boolean },
): boolean =>
  device.isDeviceBluetoothNative ||
  (device.isDeviceBluetoothNativeLowEnergy && isWindows10OrEarlier) ||
  device.showOverTheAirUpdateNotSupported;

/** What speaks against updating a device right now if nobody has asked for it. */
export async function findReasonToWait(
  { deviceId, deviceName, isBatteryTooLowToUpdate }: DeviceFirmware,
  { devices, deviceActivity, power, appSettings, logging }: Surroundings,
): Promise<PostponeReason | undefined> {
  const isBusy = await deviceActivity.isDeviceBusy(deviceId).catch((error: unknown) => {
    logging.error('UpdateService', 'isDeviceBusy', deviceName, error);
    return true; // it may be in a call
  });
  if (isBusy) return PostponeReason.DeviceBusy;

  const battery = await devices.getBatteryStatus(deviceId).catch(() => null); // it has none
  if (isBatteryTooLowToUpdate || (battery?.isBatteryLow && !battery.isCharging))
    return PostponeReason.DeviceNoEnoughBattery;

  const needsPower = appSettings.getSetting(appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_OnlyOnPower)?.value;
  return needsPower && power.isComputerOnBatteryPower() ? PostponeReason.PcOnBattery : undefined;
}
