/*
 * Lets pages check for, start, postpone and refuse firmware updates, passing the work to the
 * update service, the scheduler and the readers of firmware files. A firmware file that a page
 * names goes through `chosenFiles.check` before its path is used, so it has to be recorded as
 * chosen first. The scheduled events name a device by its serial number, while starting an update
 * takes the device id as well.
 */
import {
  EventsDescriptor,
  ScheduledFirmwareEvents,
  TrayDashboardEvents,
  UpdatesEvents,
} from '@shared/events';
import { type FirmwareSchedulerService } from '../../services/updates/firmware-scheduler.service';
import { type ManagedDevices } from '../../services/managed-devices/managed-devices.service';
import { type FirmwareUpdater } from '../../services/updates/pallex-firmware-updater.service';
import { type ChosenFiles } from '../../services/platform/chosen-files';
import { type ParserService } from '../../services/updates/parser.service';
import { type UpdateService } from '../../services/updates/update.service';
import { type UtilityService } from '../../services/platform/utility.service';
import { errorText, type Handlers, orElse, reply } from '../handlers';

export interface UpdateServices {
  updates: UpdateService;
  scheduler: FirmwareSchedulerService;
  firmwareUpdater: FirmwareUpdater;
  managedDevices: ManagedDevices;
  utility: UtilityService;
  parser: ParserService;
  chosenFiles: Pick<ChosenFiles, 'check'>;
}

export const updateHandlers = ({
  updates,
  scheduler,
  firmwareUpdater,
  managedDevices,
  utility,
  parser,
  chosenFiles,
}: UpdateServices): Handlers => ({
  [EventsDescriptor.RequestUpdateRefresh]: () => updates.sendUpdates(),
  [EventsDescriptor.SetFirmwareUpdateFocusedDeviceId]: (id) => updates.setFocusedDeviceId(id),
  [EventsDescriptor.IsFwuToolInstalled]: () => firmwareUpdater.isFwuToolInstalledOnSystem(),
  [TrayDashboardEvents.GetStoredDeviceUpdates]: reply([], () => updates.deviceUpdatesList),

  [UpdatesEvents.CheckCloudForUpdate]: async (notify) => {
    // Awaited, so a failed cloud check ends the handler here and the managed settings aren't asked
    // for.
    await updates.checkCloudForUpdate(notify);
    // Not waited for: a device may be in a call, and the page says "Checking" until the answer.
    void managedDevices.checkAllDevicesForManagedSettings();
  },
  [UpdatesEvents.UpdateFirmware]: errorText(async ({ deviceId, serialNumber, firmVer, options }) => {
    try {
      // The await holds back the finally block until the update has ended; without it the focus
      // would be reset while the update still runs.
      await updates.updateFirmware(deviceId, serialNumber, firmVer, options);
    } finally {
      // Called without an id so that no device stays in focus, after success and failure alike. An
      // error still travels on to `errorText`.
      updates.setFocusedDeviceId();
    }
  }),
  [UpdatesEvents.UpdateFirmwareFromFile]: errorText(({ deviceId, firmFile, firmVer, options }) => {
    try {
      // The `&&` lets an empty path through unchecked. `check` would resolve it to the working
      // directory, find that among no picked files and throw, and the update service would never
      // be called.
      const file = firmFile && chosenFiles.check(firmFile); // a cancelled dialog gives an empty path
      updates.updateFirmwareFromFile(deviceId, file, firmVer, options);
    } finally {
      updates.setFocusedDeviceId();
    }
  }),
  [UpdatesEvents.AbortFirmwareUpdate]: () => updates.abortUpdateFirmware(),
  [UpdatesEvents.ResetUpdateState]: () => updates.resetUpdateState(),
  [UpdatesEvents.UnpackInfoFromFirmwareFile]: orElse(undefined, async (filePath) => {
    // `check` throws for a path that wasn't picked, before the archive is opened.
    const description = await utility.getFileFromZip(chosenFiles.check(filePath), 'info.xml');
    // An archive without a description gives undefined, and the parser isn't called.
    return description === undefined ? undefined : parser.getFirmwareFileInfo(description);
  }),

  // The state comes from the update service, the schedules below from the scheduler, so a page
  // that shows both has to ask twice.
  [ScheduledFirmwareEvents.LoadState]: () => updates.updateState,
  [ScheduledFirmwareEvents.Load]: () => scheduler.currentSchedules,
  [ScheduledFirmwareEvents.Cancel]: (serialNumber) => scheduler.cancelScheduledUpdate(serialNumber),
  [ScheduledFirmwareEvents.Forget]: ({ serialNumber }) => {
    // The settings file keeps the refusal for good, so it is for nothing but what is offered.
    const device = updates.deviceUpdatesList.find((one) => one.serialNumber === serialNumber);
    // The refusal is tied to the version on offer: if the list holds the device with 2.0 as its
    // required version, 2.0 is what gets denied, whatever the page believes. A serial number that
    // isn't listed, or a device with no required version, changes nothing.
    if (device?.requiredFirmVer) scheduler.denyAutomaticUpdate(serialNumber, device.requiredFirmVer);
  },
  [ScheduledFirmwareEvents.Postpone]: ({ toMinutes, serialNumber }) =>
    updates.postponeUpdate(toMinutes, serialNumber),
  // Reads the value held at this moment instead of subscribing, so the page gets a single snapshot
  // and has to ask again for a newer one.
  [ScheduledFirmwareEvents.GetUnableToUpdateDevices]: () => scheduler.unableToUpdateDevices$.value,
});
