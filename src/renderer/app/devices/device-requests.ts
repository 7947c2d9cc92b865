/*
 * Gathers the questions and orders a window can send about a device. Most are fields that a helper
 * of `ChannelRequests` builds from one channel, ready to be called like methods. The methods
 * further down are for cases where an answer has to be interpreted or others must hear of a
 * change. They treat failure differently, so look at each before relying on its `false`.
 */
import {
  DeviceManagementEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  VideoModeEvents,
} from '@shared/events';
import { type SerializedDevice, deviceSettingGuids, enumWizardMode } from '@shared/models';
import { Subject } from 'rxjs';
import { ChannelRequests } from '../window/channels/channel-requests';

/**
 * What can be asked of a device, a row for each question. The channels give the types of arguments and results;
 * `@shared/contract` tells them. What a single feature asks stands in the folder of that feature.
 */
export abstract class DeviceRequests extends ChannelRequests {
  readonly isFeatureSupported = this.invoking(EventsDescriptor.IsFeatureSupported);
  readonly getDeviceOnboardingSupport = this.invoking(EventsDescriptorDevice.OnboardingSupport);
  /** The path of the picture, or "FILE_NOT_FOUND". */
  readonly getDeviceNamedAssetUrl = this.invokingWith(
    EventsDescriptorDevice.GetDeviceAssetImagePath,
    'deviceId',
    'assetName',
  );
  /**
   * The names stand in the order of the arguments: callers pass the device id first, then the id
   * of the setting.
   */
  readonly getDeviceSetting = this.invokingWith(
    EventsDescriptorDevice.GetDeviceSettingDetails,
    'deviceId',
    'settingId',
  );
  readonly getIsImageUploadSupported = this.asking(DeviceManagementEvents.GetDeviceIsImageUploadSupported);
  readonly getIsRingtoneUploadSupported = this.asking(
    DeviceManagementEvents.GetDeviceIsRingtoneUploadSupported,
  );

  readonly getDevicePasswordProtection = this.asking(DeviceManagementEvents.GetDevicePasswordProtection);
  readonly getDevicePasswordValidation = this.asking(DeviceManagementEvents.GetDevicePasswordValidation);
  readonly setDeviceName = this.ordering(DeviceManagementEvents.SetDeviceName);
  readonly setDeviceWizardMode = this.telling(DeviceManagementEvents.SetDeviceWizardMode);

  readonly getDeviceStreamingStatus = this.asking(DeviceManagementEvents.GetDeviceStreamingStatus);
  readonly getVideoStreamName = this.invokingWith(
    EventsDescriptorDevice.GetVideoStreamName,
    'deviceId',
    'streamType',
  );
  readonly getVideoModeAsync = this.invoking(VideoModeEvents.GetVideoMode);
  readonly setVideoModeAsync = this.telling(VideoModeEvents.SetVideoMode);
  readonly getZoomAsync = this.asking(VideoModeEvents.GetZoom);
  readonly setZoomAsync = this.telling(VideoModeEvents.SetZoom);
  readonly getPictureInPictureAsync = this.asking(VideoModeEvents.GetPip);
  readonly setPictureInPictureAsync = this.telling(VideoModeEvents.SetPip);

  /**
   * Carries no value and keeps none: subscribers have to ask for the new state themselves, and
   * whoever subscribes later hears nothing of earlier changes.
   */
  readonly passwordProtectionChange = new Subject<void>();

  async setDevicePassword(deviceId: string, password: string): Promise<void> {
    await this.ordering(DeviceManagementEvents.SetDevicePassword)(deviceId, password);
    // Comes after the await, so that nobody is told of a change if the order rejects.
    this.passwordProtectionChange.next();
  }

  /** The device has not been set up yet. */
  async getDeviceFirstConnection(deviceId: string): Promise<boolean> {
    // The error comes back as the second element of the pair. With an error, or a mode that isn't
    // a number, the result is false and the device counts as set up.
    const [mode, error] = await this.ipc.ask(DeviceManagementEvents.GetDeviceWizardMode, deviceId);
    return !error && Number.parseInt(mode, 10) === enumWizardMode.FULL_WIZARD;
  }

  /**
   * A failed read counts as switched off, just like a missing row or a current value of 0.
   */
  async checkIsBackgroundBlurEnabled(deviceId: string): Promise<boolean> {
    try {
      const row = await this.getDeviceSetting(deviceId, deviceSettingGuids.BACKGROUND_BLUR);
      return Boolean(row?.currValue);
    } catch {
      return false;
    }
  }

  /**
   * Without video support the answer is false and no request is sent. Unlike the check for
   * background blur, a failed read is not caught here but reaches the caller.
   */
  async checkIsTiloraViewEnabled({ deviceId, isVideoSupported }: SerializedDevice): Promise<boolean> {
    if (!isVideoSupported) return false;
    const row = await this.getDeviceSetting(deviceId, deviceSettingGuids.TILORA_MODE);
    return Boolean(row?.currValue);
  }
}
