/*
 * Serves what pages ask of devices: lists and features, settings, clock, equalizer, uploads,
 * password, wizard and remote management. Requests that change something often pass checks first:
 * whether management prescribes the value, and whether the device is being updated. These checks
 * throw, so they have to stand before the call to the service, and the wrapper around the work
 * turns the refusal into the reply. Replies differ by channel in their shape, such as a result
 * code, a flag with a reason, or a fallback value, and a page depends on the one it knows.
 */
import {
  DeviceManagementEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  ManagedDevicesEvents,
} from '@shared/events';
import { deviceSettingGuids, enumAPIReturnCode, enumWizardMode, hybridSettingKeys } from '@shared/models';
import { type DeviceActivityService } from '../../services/devices/device-activity.service';
import { type DevicesService } from '../../services/devices/devices.service';
import { type HybridSettingsService } from '../../services/hybrid-settings/hybrid-settings.service';
import { type ManagedDevices } from '../../services/managed-devices/managed-devices.service';
import { forPages } from '../../services/managed-devices/prescription';
import { type MediaConverterService } from '../../services/device-resources/media-converter.service';
import { codeOf, messageOf } from '../../helpers/failures';
import { type ChosenFiles } from '../../services/platform/chosen-files';
import { type Handlers, orElse, reasonOf, reply, replyDone, replyOrError } from '../handlers';
import { refuseDuringUpdate, type UpdateGuard } from '../being-updated';
import {
  isPrescribed,
  prescribedFor,
  refuseManagement,
  refusePassword,
  refusePrescribed,
} from '../prescribed';

/**
 * Used whole by the checks for prescribed values and for updates; the groups below take out what
 * they call themselves.
 */
export interface DeviceServices extends UpdateGuard {
  devices: DevicesService;
  /**
   * isBeingUpdated isn't called in this table, but the update check is handed this object.
   */
  deviceActivity: Pick<DeviceActivityService, 'usedByPage' | 'isBeingUpdated'>;
  hybridSettings: HybridSettingsService;
  managedDevices: ManagedDevices;
  mediaConverter: MediaConverterService;
  chosenFiles: ChosenFiles;
}

/** Failures of the system have codes too, but those are texts. */
const resultOf = (failure: unknown): enumAPIReturnCode => {
  // A thrown number is the code itself; otherwise codeOf is asked. So a thrown 7 gives 7, while a
  // failure with the code "ENOENT" gives System_Error, because a text is no member of the enum.
  const code = typeof failure === 'number' ? failure : codeOf(failure);
  return typeof code === 'number' ? code : enumAPIReturnCode.System_Error;
};

/**
 * As the groups are spread into one object, an event that stood in two of them would be answered
 * by the later one.
 */
export const deviceHandlers = (services: DeviceServices): Handlers => ({
  ...listHandlers(services),
  ...settingHandlers(services),
  ...mediaHandlers(services),
  ...passwordHandlers(services),
  ...setUpHandlers(services),
});

const listHandlers = ({ devices, deviceActivity }: DeviceServices): Handlers => ({
  // Spread into a new array, so the page is sent a plain list and the service keeps its own
  // collection.
  [EventsDescriptor.RequestConnectedDevices]: () => [...devices.getShownDevices()],
  [EventsDescriptor.IsFeatureSupported]: (id, feature) => devices.isFeatureSupported(id, feature),
  [EventsDescriptor.GetIsRemoteManagementEnabled]: (id) => devices.isRemoteManagementEnabledAsync(id),
  [EventsDescriptor.GetSensorRegions]: (id) => devices.getSensorRegionsAsync(id),
  [EventsDescriptorDevice.IsBackFromRestart]: (id) => devices.isBackFromRestart(id),
  [EventsDescriptorDevice.UseDevice]: {
    // The window is recorded along with the device, so use by one window can be told from use by
    // another.
    byAsker: ({ windowId }, id, isUsed) => deviceActivity.usedByPage(windowId, id, isUsed),
  },
  // A device that is no longer known answers false instead of failing.
  [EventsDescriptorDevice.OnboardingSupport]: (id) => devices.getDevice(id)?.isVidora50Device() ?? false,
  [EventsDescriptorDevice.GetVideoStreamName]: ({ deviceId, streamType }) =>
    devices.getVideoStreamNameAsync(deviceId, streamType),
  [EventsDescriptorDevice.GetVideoModeConfig]: ({ deviceId }) => devices.getVideoModeConfigAsync(deviceId),
  [EventsDescriptorDevice.CheckIfIsDectHeadset]: ({ deviceId }) => devices.isDectHeadset(deviceId),
  [EventsDescriptorDevice.PairViaCable]: {
    // The dongle is checked before the cable pairing starts, since it must not be disturbed during
    // an update. Success is answered with undefined and a failure with an object that has an
    // error, so a page tests for the object.
    work: async ({ dongleId, headsetId }) => {
      refuseDuringUpdate({ deviceActivity }, dongleId);
      await devices.pairViaCable(dongleId, headsetId);
      return undefined;
    },
    otherwise: (error) => ({ error: `Error: ${messageOf(error)}` }),
    report: 'told',
  },
});

const settingHandlers = (services: DeviceServices): Handlers => ({
  ...deviceSettingHandlers(services),
  ...clockHandlers(services),
  ...equalizerHandlers(services),
});

const deviceSettingHandlers = (services: DeviceServices): Handlers => {
  const { devices, managedDevices } = services;
  return {
    [EventsDescriptorDevice.GetDeviceSettings]: ({ deviceId }) => devices.getFilteredDeviceSettings(deviceId),
    [EventsDescriptorDevice.GetDeviceSettingDetails]: orElse(
      undefined,
      async ({ deviceId, settingId }) => (await devices.getDeviceSettingDetails(deviceId, settingId))?.[0],
    ),
    [EventsDescriptorDevice.SetDeviceSettings]: {
      // One prescribed setting refuses the whole list. Of three changes with one prescribed, none
      // is written and the answer is Device_WriteFail, so a device isn't left with half of what
      // the page sent.
      work: async (deviceId, changed) => {
        if (isPrescribed(services, deviceId, (id) => changed.some(({ guid }) => guid === id)))
          return [enumAPIReturnCode.Device_WriteFail];
        // Unlike the prescribed case, this refusal is thrown and gets its code from resultOf,
        // which is System_Error unless the failure carries a number.
        refuseDuringUpdate(services, deviceId);
        return [await devices.setDeviceSettings(deviceId, changed)];
      },
      otherwise: (failure) => [resultOf(failure)],
    },
    [DeviceManagementEvents.RestoreDeviceSettings]: {
      // The check comes first, because a reset in the middle of an update would change the device
      // under the updater.
      work: (id) => {
        refuseDuringUpdate(services, id);
        return devices.restoreDefaultSettings(id);
      },
      otherwise: resultOf,
    },
    [ManagedDevicesEvents.GetStoredManagedDevices]: reply([], () => managedDevices.getManagedDevicesList()),
    // The device's own settings go through forPages before they leave; the hybrid ones below are
    // sent as they are.
    [EventsDescriptorDevice.GetManagedDeviceSettings]: ({ deviceId }) =>
      forPages(prescribedFor(services, deviceId).own),
    [DeviceManagementEvents.GetManagedDeviceHybridSettings]: ({ deviceId }) =>
      prescribedFor(services, deviceId).hybrid,
  };
};

/**
 * Setting the clock by hand and switching its synchronisation hang on the same key: once that is
 * prescribed, both are refused.
 */
const clockHandlers = (services: DeviceServices): Handlers => {
  const { devices, hybridSettings } = services;
  const { KEY_ONDRIX_SYNC_TIME } = hybridSettingKeys;
  return {
    [DeviceManagementEvents.DeviceSetDatetime]: replyDone((id) => {
      // Runs before the device is looked up, so a refused request doesn't reach the clock.
      refusePrescribed(services, id, KEY_ONDRIX_SYNC_TIME);
      return hybridSettings.setHybridDeviceTime(devices.getDevice(id), true);
    }),
    [DeviceManagementEvents.StoreTimeSyncForDevice]: {
      // The choice is stored by product and variant, but what is prescribed is looked up by device
      // id. The device found here supplies that id.
      work: (productId, variant, isSynchronised) => {
        // Whatever else a page names, nobody has: the settings file would keep it for good.
        const device = devices
          .getAllDevices()
          .find((one) => one.productId === productId && one.variant === variant);
        // Answered just like a success, and so is a failure below: the page gets no argument that
        // would tell it whether the choice was stored.
        if (!device) return [];
        refusePrescribed(services, device.deviceId, KEY_ONDRIX_SYNC_TIME);
        hybridSettings.setDeviceTimeSyncValue(productId, variant, isSynchronised);
        return [];
      },
      otherwise: () => [],
    },
    [DeviceManagementEvents.GetTimeSyncForDevice]: reply(false, (productId, variant) =>
      hybridSettings.getIsDeviceTimeSyncValue(productId, variant),
    ),
  };
};

/**
 * When a device fails to answer, the questions fall back to "not supported", "off" or no gains, so
 * a page can show the device without an equalizer. The two that write name an error for the
 * report, as a lost change matters more.
 */
const equalizerHandlers = ({ devices }: DeviceServices): Handlers => ({
  [EventsDescriptorDevice.IsMusicEqualizerSupported]: orElse(false, (id) =>
    devices.isMusicEqualizerSupported(id),
  ),
  [EventsDescriptorDevice.IsMusicEqualizerEnabled]: orElse(false, (id) =>
    devices.isMusicEqualizerEnabled(id),
  ),
  [EventsDescriptorDevice.EnableMusicEqualizer]: orElse(
    undefined,
    (id, enable) => devices.enableMusicEqualizer(id, enable),
    { error: 'EnableMusicEqualizer failed' },
  ),
  [EventsDescriptorDevice.GetMusicEqualizer]: orElse([], (id) => devices.getMusicEqualizerParameters(id)),
  [EventsDescriptorDevice.SetMusicEqualizer]: orElse(
    undefined,
    (id, gains) => devices.setMusicEqualizerParameters(id, gains),
    { error: 'setMusicEqualizerParameters failed' },
  ),
});

/**
 * Image and ringtone have separate keys, so management can prescribe the one and leave the other
 * to the user.
 */
const mediaHandlers = (services: DeviceServices): Handlers => {
  const { devices, mediaConverter, chosenFiles } = services;
  const { KEY_ONDRIX_UPLOAD_IMAGE, KEY_ONDRIX_UPLOAD_RINGTONE } = hybridSettingKeys;
  return {
    [DeviceManagementEvents.GetDeviceIsImageUploadSupported]: reply(false, (id) =>
      devices.getDeviceIsImageUploadSupported(id),
    ),
    [DeviceManagementEvents.GetDeviceIsRingtoneUploadSupported]: reply(false, (id) =>
      devices.getDeviceIsRingtoneUploadSupported(id),
    ),
    [DeviceManagementEvents.DeviceUploadImage]: reply(false, (id, filePath) => {
      // Three steps in a fixed order: the refusal, the check of the path, the conversion. The path
      // is checked while the arguments are worked out, so the converter isn't called with one that
      // fails the check. What is uploaded is the file that the converter hands to the callback,
      // not the one the page named.
      refusePrescribed(services, id, KEY_ONDRIX_UPLOAD_IMAGE);
      return mediaConverter.convertImageToBMP(chosenFiles.check(filePath), (image) =>
        devices.uploadToDeviceImage(id, image),
      );
    }),
    [EventsDescriptorDevice.DeviceRingtoneUploadUpdate]: reply(false, (id, filePath) => {
      // The same order as for images, with the ringtone's own key.
      refusePrescribed(services, id, KEY_ONDRIX_UPLOAD_RINGTONE);
      return mediaConverter.convertAudioToWav(chosenFiles.check(filePath), (ringtone) =>
        devices.uploadToDeviceRingtone(id, ringtone),
      );
    }),
    [DeviceManagementEvents.DeviceGetNamedAsset]: reply(
      '',
      (id, assetName) => devices.getDeviceNamedAsset(id, assetName) as Promise<string>,
    ),
    [EventsDescriptorDevice.GetDeviceAssetImagePath]: orElse(
      'FILE_NOT_FOUND',
      ({ deviceId, assetName }) => devices.getDeviceNamedAssetImagePath(deviceId, assetName),
      { error: 'get-device-asset-image-path: error occurred' },
    ),
    [EventsDescriptorDevice.GetDeviceCertificationUrl]: orElse(
      undefined,
      async (id) => (await devices.getRegulatoryCertificationUrl(id)) ?? undefined,
      { error: 'get-device-certificationUrl: error occurred' },
    ),
  };
};

/** The password itself never leaves the service process. */
const passwordHandlers = ({ devices, managedDevices }: DeviceServices): Handlers => ({
  [DeviceManagementEvents.GetDevicePasswordProtection]: reply(false, async (id) => {
    try {
      // Turned into a flag before it is sent: a device without a password counts as unprotected.
      return Boolean(await devices.getDevicePassword(id));
    } catch (error) {
      // A device that is known to be protected isn't open because it doesn't answer.
      if (devices.getDevice(id)?.isSettingProtectionEnabled) return true;
      // Passed on instead of answered here, so the failure reaches reply, whose fallback is false.
      // An unreachable device that isn't known to be protected thus counts as open.
      throw error;
    }
  }),
  [DeviceManagementEvents.GetDevicePasswordValidation]: {
    // The comparison is made here so that the page learns just the verdict. A wrong password gives
    // [false]; if the device couldn't be read, a reason follows as the second argument, and a page
    // should then not call the password wrong.
    work: async (id, password) => [(await devices.getDevicePassword(id)) === password],
    // Nobody is let through, but the password may be right all the same.
    otherwise: (error) => [false, reasonOf(error)],
    report: 'told',
  },
  [DeviceManagementEvents.SetDevicePassword]: replyDone(
    async (id, password) => {
      // Has to be awaited, unlike the other refusals: without that, the new password would be on
      // its way to the device before the refusal arrives.
      await refusePassword({ devices, managedDevices }, id);
      await devices.protectSettings(id, password);
    },
    { error: 'set-device-password failed' },
  ),
});

const setUpHandlers = (services: DeviceServices): Handlers => ({
  ...wizardHandlers(services),
  ...managementHandlers(services),
});

const wizardHandlers = (services: DeviceServices): Handlers => ({
  [DeviceManagementEvents.SetDeviceName]: replyDone(
    (id, name) => {
      // Both checks come before the rename. A prescribed name is refused first, so the user hears
      // of the lasting reason and not of an update that will pass.
      refusePrescribed(services, id, deviceSettingGuids.DEVICE_BT_NAME);
      refuseDuringUpdate(services, id);
      return services.devices.renameDevice(id, name);
    },
    { error: 'set-device-name failed' },
  ),
  [DeviceManagementEvents.GetDeviceWizardMode]: {
    // Sent as text, and the fallback is text too, so a page compares strings in both cases. What
    // marks a failure is the second argument.
    work: async (id) => [String(await services.devices.getWizardMode(id))],
    // A page that overlooks the error takes the device as one that needs no wizard.
    otherwise: (error) => [String(enumWizardMode.NO_WIZARD), (error as Error)?.message || 'error'],
    report: 'told',
  },
  [DeviceManagementEvents.SetDeviceWizardMode]: {
    work: async (id, sent) => {
      // The mode may arrive as text or number: "1" and 1 both give 1. Text without a leading
      // number gives NaN, which is no member of the enum, so the next line turns it down before
      // the device is asked.
      const mode = Number.parseInt(String(sent), 10);
      if (enumWizardMode[mode] === undefined) return ['mode not compatible'];
      await services.devices.setWizardMode(id, mode);
      return [];
    },
    // A success sends no argument, so a failure needs a text that isn't empty. That is why an
    // error without a message, or a thrown null, becomes "error".
    otherwise: (error) => [(error as Error)?.message || 'error'],
    report: 'told',
  },
});

const managementHandlers = (services: DeviceServices): Handlers => {
  const { devices } = services;
  /** The address comes with the management itself. */
  const refuseAddress = (deviceId: string) => {
    // Two reasons to refuse: the address itself is prescribed, or the management as a whole may
    // not be changed by a page. Either one ends the request.
    refusePrescribed(services, deviceId, deviceSettingGuids.ONDRIX_URL);
    refuseManagement(services, deviceId);
  };
  return {
    // Merely testing an address is refused under the same conditions as applying it. A certificate
    // that the page leaves out is passed on as null, not undefined.
    [EventsDescriptorDevice.ValidateDeviceOndrixUrl]: ({ deviceId, url, proxySettings, rootCertificate }) => {
      refuseAddress(deviceId);
      return devices.validateDeviceOndrixUrl(deviceId, url, proxySettings, rootCertificate ?? null);
    },
    [DeviceManagementEvents.GetDeviceOndrixUrl]: replyOrError((id) => devices.getDeviceOndrixUrl(id)),
    [DeviceManagementEvents.ApplyOndrixManagement]: {
      work: async (id, url) => {
        // Thrown inside the work, so a refusal is answered as [false, message], like a failure of
        // the device. A success sends the result alone.
        refuseAddress(id);
        return [await devices.applyOndrixManagement(id, url)];
      },
      otherwise: (error) => [false, messageOf(error)],
      report: 'told',
    },
  };
};
