import type { DeviceType } from '@ostrel/morva-sdk';
import { type BatteryStatus, enumAPIReturnCode, enumDeviceFeature } from '@shared/models';

import { codeOf, messageOf } from '../../helpers/failures';
import { createBatteryEvent } from '../analytics/analytics-events';
import { type AnalyticsService } from '../analytics/analytics.service';
import { type LoggingService } from '../logging/logging.service';
import { type DeviceEventsSender } from '../windows/device-events-sender';
import { type NotifierService } from '../windows/notifier.service';
import { type AttachedDevices } from './attached-devices';
import { idOf } from './device-ids';
import { type IdentityOperations } from './identity';

export interface BatteryNeeds {
  readonly deviceEventsSender: Pick<DeviceEventsSender, 'deviceBatteryUpdated'>;
  readonly notifier: Pick<NotifierService, 'showBatteryLowNotification'>;
  readonly analytics: Pick<AnalyticsService, 'postDeviceBatteryEventsAsync'>;
}

/** Reading a battery, and telling everyone what a device reports about it. */
export function batteryOperations(
  devices: AttachedDevices,
  logging: Pick<LoggingService, 'info' | 'error'>,
  { isFeatureSupported }: Pick<IdentityOperations, 'isFeatureSupported'>,
  { deviceEventsSender, notifier, analytics }: BatteryNeeds,
) {
  /** Whoever has a remote control wants to know its battery, not that of the device on mains. */
  async function readBattery(id: string, device: DeviceType): Promise<BatteryStatus | undefined> {
    const isRemoteControl = await isFeatureSupported(id, enumDeviceFeature.RemoteControl);
    const battery = isRemoteControl
      ? await device.getRemoteControlBatteryStatusAsync()
      : await ownBattery(device);
    if (!battery) return undefined;
    const { levelInPercent, isCharging, isBatteryLow } = battery;
    logging.info('Device BatteryStatus', id, device.deviceName, levelInPercent, isCharging);
    return {
      levelInPercent: levelInPercent || 0,
      isCharging,
      isBatterySupported: true,
      isBatteryLow,
      isRemoteControl,
    };
  }

  async function ownBattery(device: DeviceType) {
    const isSupported = await device.isBatterySupportedAsync();
    logging.info('Device is Battery Supported', idOf(device), device.deviceName, isSupported);
    return isSupported ? device.getBatteryStatusAsync() : undefined;
  }

  const logFailure = (operation: string, text: string, error: unknown): void => {
    if (codeOf(error) === enumAPIReturnCode.Not_Supported) return; // many devices have no battery
    logging.error('device.services', operation, text, messageOf(error));
  };

  /** By device: the level of the last warning, and the connection that told it. */
  const warned = new Map<string, { level: number; connection: number }>();

  const warnWhenLow = (device: DeviceType, status: BatteryStatus): void => {
    const id = idOf(device);
    const last = warned.get(id);
    const { levelInPercent: level, isBatteryLow } = status;
    if (!isBatteryLow) return void warned.delete(id);
    warned.set(id, { level, connection: device.deviceID });
    // Whoever plugs the cable in, or pulls it out, hears nothing new.
    if (last && last.connection !== device.deviceID && last.level === level) return;
    notifier.showBatteryLowNotification(device.deviceName, status);
  };

  return {
    async getBatteryStatus(id: string): Promise<BatteryStatus> {
      try {
        const device = devices.get(id);
        const status = await readBattery(id, device);
        if (status) {
          warnWhenLow(device, status);
          return status;
        }
      } catch (error) {
        logFailure('getBatteryStatus', 'isBatterySupportedAsync return error', error);
      }
      throw new Error('Battery is not supported');
    },

    /** Levels of further units such as earbuds and their case, in the device's own words. */
    async getExtendedBatteryStatus(id: string) {
      const device = devices.find(id);
      if (!device) return null;
      try {
        return await device.getExtendedBatteryStatusAsync();
      } catch (error) {
        logFailure('getExtendedBatteryStatus', 'getExtendedBatteryStatusAsync return error', error);
        return null;
      }
    },

    /** A device has told its battery. */
    async batteryStatusUpdated(device: DeviceType, status: BatteryStatus): Promise<void> {
      const id = idOf(device);
      const { levelInPercent, isCharging, isBatteryLow } = status;
      const text = `level: ${levelInPercent}, charging: ${isCharging}, lowBat: ${isBatteryLow}`;
      logging.info('Event battery status', `${device.deviceName}, id: ${id}, ${text}`);
      deviceEventsSender.deviceBatteryUpdated(id, status);
      warnWhenLow(device, status);
      // The user is told first: what the statistics do with it must not cost anyone the news.
      try {
        await analytics.postDeviceBatteryEventsAsync([createBatteryEvent(device, status)]);
      } catch (error) {
        devices.logError('batteryStatusUpdated', device, error);
      }
    },
  };
}
