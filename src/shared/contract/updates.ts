import { ScheduledFirmwareEvents, UpdatesEvents } from '../events';
import {
  type DeviceFirmware,
  type FirmwareInfo,
  type FirmwareSchedule,
  type FirmwareUpdateOption,
  type FirmwareUpdateStateContext,
  type FirmwareVersionBundle,
} from '../models';
import { invoke, push, send } from './channel';
import { type ErrorText } from './general';

interface UpdateRequest {
  deviceId: string;
  firmVer?: string;
  options: FirmwareUpdateOption[];
}

export const updates = {
  [UpdatesEvents.CheckCloudForUpdate]: invoke<[notify: boolean]>(),
  [UpdatesEvents.UpdateKVU]: send<[installerPath: string]>(),
  [UpdatesEvents.IsUpdateFromFileAllowed]: invoke<[], boolean>(),
  [UpdatesEvents.UpdateFirmware]: invoke<[update: UpdateRequest & { serialNumber: string }], ErrorText>(),
  [UpdatesEvents.UpdateFirmwareFromFile]: invoke<[update: UpdateRequest & { firmFile: string }], ErrorText>(),
  [UpdatesEvents.AbortFirmwareUpdate]: invoke(),
  [UpdatesEvents.UnpackInfoFromFirmwareFile]: invoke<[filePath: string], FirmwareInfo | undefined>(),
  [UpdatesEvents.ResetUpdateState]: send(),

  [ScheduledFirmwareEvents.Load]: invoke<[], FirmwareSchedule[]>(),
  [ScheduledFirmwareEvents.Updated]: push<[schedules: FirmwareSchedule[]]>(),
  [ScheduledFirmwareEvents.Cancel]: send<[serialNumber: string]>(),
  [ScheduledFirmwareEvents.Forget]:
    send<[update: { serialNumber: string; firmware: FirmwareVersionBundle }]>(),
  [ScheduledFirmwareEvents.Postpone]: send<[update: { serialNumber: string; toMinutes: number }]>(),
  [ScheduledFirmwareEvents.LoadState]: invoke<[], FirmwareUpdateStateContext>(),
  [ScheduledFirmwareEvents.UpdatedState]: push<[state: FirmwareUpdateStateContext]>(),
  [ScheduledFirmwareEvents.GetUnableToUpdateDevices]: invoke<[], DeviceFirmware[]>(),
  [ScheduledFirmwareEvents.UpdateUnableToUpdateDevices]: push<[devices: DeviceFirmware[]]>(),
};
