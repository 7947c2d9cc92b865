import { type CameraArgument } from '@shared/contract';
import { type videoSettingsMethod } from '@shared/events';
import { type ImageQualitySliderData, type VideoSliderData } from '@shared/models';
import { type DevicesService } from '../devices/devices.service';
import { readImageQuality, writeImageQuality } from './image-quality';
import { readPanTiltZoom, writePanTiltZoom } from './pan-tilt-zoom';

/** One operation for each method of the camera settings, by its name. */
type CameraOperations = {
  [Name in Extract<keyof typeof videoSettingsMethod, string>]: (
    deviceId: string,
    argument: CameraArgument<(typeof videoSettingsMethod)[Name]>,
  ) => Promise<unknown>;
};

/** The settings of the cameras that the device SDK serves. Whatever takes several calls fails with the first that does. */
export const cameraSettings = (devices: DevicesService) =>
  ({
    setPanTiltAsync: (id, position) => devices.setPanTiltAsync(id, position),
    getPanTiltAsync: (id) => devices.getPanTiltAsync(id),
    getPanTiltLimitsAsync: (id) => devices.getPanTiltLimitsAsync(id),
    getZoomLimitsAsync: (id) => devices.getZoomLimitsAsync(id),
    applyPTZPresetAsync: (id, preset) => devices.applyPTZPresetAsync(id, preset),
    storePTZPresetAsync: (id, preset) => devices.storePTZPresetAsync(id, preset),
    setContrastLevelAsync: (id, level) => devices.setContrastLevelAsync(id, level),
    getContrastLevelAsync: (id) => devices.getContrastLevelAsync(id),
    setBrightnessLevelAsync: (id, level) => devices.setBrightnessLevelAsync(id, level),
    getBrightnessLevelAsync: (id) => devices.getBrightnessLevelAsync(id),
    setSharpnessLevelAsync: (id, level) => devices.setSharpnessLevelAsync(id, level),
    getSharpnessLevelAsync: (id) => devices.getSharpnessLevelAsync(id),
    setSaturationLevelAsync: (id, level) => devices.setSaturationLevelAsync(id, level),
    getSaturationLevelAsync: (id) => devices.getSaturationLevelAsync(id),
    setWhiteBalanceAsync: (id, balance) => devices.setWhiteBalanceAsync(id, balance),
    getWhiteBalanceAsync: (id) => devices.getWhiteBalanceAsync(id),
    applyColorControlPresetAsync: (id, preset) => devices.applyColorControlPresetAsync(id, preset),
    storeColorControlPresetAsync: (id, preset) => devices.storeColorControlPresetAsync(id, preset),
    defaultVideoHDREnableAsync: (id, isOn) => devices.defaultVideoHDREnableAsync(id, isOn),
    isDefaultVideoHDREnabledAsync: (id) => devices.isDefaultVideoHDREnabledAsync(id),
    setPanTiltRelativeActionAsync: (id, action) => devices.setPanTiltRelativeActionAsync(id, action),
    setZoomRelativeActionAsync: (id, action) => devices.setZoomRelativeActionAsync(id, action),
    videoHDREnableAsync: (id, isOn) => devices.videoHDREnableAsync(id, isOn),
    isVideoHDREnabledAsync: (id) => devices.isVideoHDREnabledAsync(id),
    setFramoraLatencyAsync: (id, latency) => devices.setFramoraLatencyAsync(id, latency),
    getFramoraLatencyAsync: (id) => devices.getFramoraLatencyAsync(id),
    getPtzDataAsync: async (id): Promise<VideoSliderData[] | undefined> =>
      isServed(devices, id) ? readPanTiltZoom(devices, id) : undefined,
    setPtzDataAsync: async (id, sliders) => {
      if (isServed(devices, id)) await writePanTiltZoom(devices, id, sliders);
    },
    getImageSettingsDataAsync: async (id): Promise<ImageQualitySliderData[] | undefined> =>
      isServed(devices, id) ? readImageQuality(devices, id) : undefined,
    setImageSettingsDataAsync: async (id, data) => {
      if (isServed(devices, id)) await writeImageQuality(devices, id, data);
    },
  }) satisfies CameraOperations;

/** Cameras of the camera API have none of these settings: nothing is done, and nothing is wrong. */
function isServed(devices: DevicesService, deviceId: string): boolean {
  const device = devices.getDevice(deviceId);
  if (!device) throw new Error(`No device ${deviceId} is attached`);
  return device.isZorDevice;
}
