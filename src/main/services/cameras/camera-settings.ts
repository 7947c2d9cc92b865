import { type CameraArgument } from '@shared/contract';
import { videoSettingsMethod } from '@shared/events';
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
export function cameraSettings(devices: DevicesService) {
  const composed = {
    getPtzDataAsync: async (id: string): Promise<VideoSliderData[] | undefined> =>
      isServed(devices, id) ? readPanTiltZoom(devices, id) : undefined,
    setPtzDataAsync: async (id: string, sliders: readonly VideoSliderData[]) => {
      if (isServed(devices, id)) await writePanTiltZoom(devices, id, sliders);
    },
    getImageSettingsDataAsync: async (id: string): Promise<ImageQualitySliderData[] | undefined> =>
      isServed(devices, id) ? readImageQuality(devices, id) : undefined,
    setImageSettingsDataAsync: async (id: string, data: Parameters<typeof writeImageQuality>[2]) => {
      if (isServed(devices, id)) await writeImageQuality(devices, id, data);
    },
  };
  type Single = Omit<CameraOperations, keyof typeof composed>;
  /** Each of the others is one call on the camera, of the same name. */
  const camera: Single = devices;
  const names = Object.values(videoSettingsMethod).filter((name) => typeof name === 'string');
  const single = (names as (keyof Single)[]).map((name) => [
    name,
    (id: string, argument: unknown) => camera[name](id, argument as never),
  ]);
  return { ...(Object.fromEntries(single) as Single), ...composed };
}

/** Cameras of the camera API have none of these settings: nothing is done, and nothing is wrong. */
function isServed(devices: DevicesService, deviceId: string): boolean {
  const device = devices.getDevice(deviceId);
  if (!device) throw new Error(`No device ${deviceId} is attached`);
  return device.isZorDevice;
}
