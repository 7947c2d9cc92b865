import { type ColorControlData, type ImageQualitySliderData, type VideoSliderData } from '@shared/models';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { readImageQuality, writeImageQuality } from './image-quality';
import { readPanTiltZoom, writePanTiltZoom } from './pan-tilt-zoom';

export const SOURCE = 'video.service';

/** What the registry does for a camera in one call, under the same name. */
const singleCalls = [
  'setPanTiltAsync',
  'getPanTiltAsync',
  'getPanTiltLimitsAsync',
  'setPanTiltRelativeActionAsync',
  'setZoomAsync',
  'getZoomAsync',
  'getZoomLimitsAsync',
  'setZoomRelativeActionAsync',
  'applyPTZPresetAsync',
  'storePTZPresetAsync',
  'setContrastLevelAsync',
  'getContrastLevelAsync',
  'getContrastLimitsAsync',
  'setBrightnessLevelAsync',
  'getBrightnessLevelAsync',
  'getBrightnessLimitsAsync',
  'setSharpnessLevelAsync',
  'getSharpnessLevelAsync',
  'getSharpnessLimitsAsync',
  'setSaturationLevelAsync',
  'getSaturationLevelAsync',
  'getSaturationLimitsAsync',
  'setWhiteBalanceAsync',
  'getWhiteBalanceAsync',
  'getWhiteBalanceLimitsAsync',
  'applyColorControlPresetAsync',
  'storeColorControlPresetAsync',
  'defaultVideoHDREnableAsync',
  'isDefaultVideoHDREnabledAsync',
  'videoHDREnableAsync',
  'isVideoHDREnabledAsync',
  'setFramoraLatencyAsync',
  'getFramoraLatencyAsync',
] as const;

type SingleCall = (typeof singleCalls)[number];
type SingleCalls = Pick<DevicesService, SingleCall>;

/** Each of these takes several calls, and fails with the first that does. */
class SettingsOfSeveralCalls {
  constructor(
    protected readonly devices: DevicesService,
    protected readonly logging: Pick<LoggingService, 'debug' | 'info'>,
  ) {}

  async getPtzDataAsync(deviceId: string): Promise<VideoSliderData[] | undefined> {
    return this.isServed('getPtzData', deviceId) ? readPanTiltZoom(this.devices, deviceId) : undefined;
  }

  async setPtzDataAsync(deviceId: string, sliders: VideoSliderData[]): Promise<void> {
    if (this.isServed('setPtzData', deviceId)) await writePanTiltZoom(this.devices, deviceId, sliders);
  }

  async getImageSettingsDataAsync(deviceId: string): Promise<ImageQualitySliderData[] | undefined> {
    return this.isServed('getImageSettingsData', deviceId)
      ? readImageQuality(this.devices, deviceId)
      : undefined;
  }

  async setImageSettingsDataAsync(deviceId: string, data: ColorControlData): Promise<void> {
    if (this.isServed('setImageSettingsDataAsync', deviceId))
      await writeImageQuality(this.devices, deviceId, data);
  }

  /** Cameras of the camera API have none of these settings: nothing is done, and nothing is wrong. */
  private isServed(operation: string, deviceId: string): boolean {
    this.logging.debug(SOURCE, operation, 'enter with args', deviceId);
    const device = this.devices.getDevice(deviceId);
    if (!device) throw new Error(`No device ${deviceId} is attached`);
    return device.isZorDevice;
  }

  static passOn(call: SingleCall) {
    return async function (
      this: SettingsOfSeveralCalls,
      deviceId: string,
      ...args: never[]
    ): Promise<unknown> {
      this.logging.debug(SOURCE, call, 'enter with args', deviceId, ...args);
      return (this.devices[call] as (deviceId: string, ...args: never[]) => Promise<unknown>)(
        deviceId,
        ...args,
      );
    };
  }
}

for (const call of singleCalls) {
  Object.defineProperty(SettingsOfSeveralCalls.prototype, call, {
    value: SettingsOfSeveralCalls.passOn(call),
  });
}

/** The settings of the cameras that the device SDK serves. */
export const CameraSettings = SettingsOfSeveralCalls as unknown as new (
  ...args: ConstructorParameters<typeof SettingsOfSeveralCalls>
) => SettingsOfSeveralCalls & SingleCalls;
