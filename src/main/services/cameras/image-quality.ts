/*
 * Turns the picture settings of a camera into sliders for the pages, and writes levels back. Both
 * directions walk the same table of controls, one call at a time, and treat white balance apart,
 * because it also has an automatic mode.
 */
import {
  CameraControl,
  type ColorControlData,
  type ImageQualitySliderData,
  type VideoSliderRange,
} from '@shared/models';
import { type DevicesService } from '../devices/devices.service';
import { known } from './known';

/**
 * These words become part of the method names called on the devices service and, in lower case,
 * the keys of the data to write. Renaming one changes both.
 */
type Level = 'Brightness' | 'Contrast' | 'Saturation' | 'Sharpness';

interface LevelControl {
  readonly control: CameraControl;
  readonly level: Level;
  readonly tooltip: string;
  /** Pages send some levels for "leave it as it is". */
  isMeant(level: number, isVideoBar: boolean): boolean;
}

/** The picture of the video bars has levels around 0. */
const androidVideoBarSettingsLimits = { brightness: { min: -12, max: 12 } };

/**
 * 0 is a real level; -1 is not.
 */
const isLevel = (level: number) => level >= 0;

/** In the order in which they are read, written and shown. */
const levelControls: readonly LevelControl[] = [
  {
    control: CameraControl.BRIGHTNESS,
    level: 'Brightness',
    tooltip: 'Adjusts the lightness or darkness of the video.',
    // A brightness of -5 is written to a video bar but skipped for other cameras, and -13 is
    // skipped for both.
    isMeant(level, isVideoBar) {
      const { min, max } = androidVideoBarSettingsLimits.brightness;
      return isLevel(level) || (isVideoBar && level >= min && level <= max);
    },
  },
  {
    control: CameraControl.CONTRAST,
    level: 'Contrast',
    tooltip: 'Adjusts the difference between lighter and darker areas of the video.',
    isMeant: isLevel,
  },
  {
    control: CameraControl.SATURATION,
    level: 'Saturation',
    tooltip: 'Adjusts the intensity of colors in the video.',
    // Negative saturation is written too, on whatever camera.
    isMeant: () => true,
  },
  {
    control: CameraControl.SHARPNESS,
    level: 'Sharpness',
    tooltip: 'Adjusts the edges of objects in the video to sharpen or blur them.',
    isMeant: isLevel,
  },
];

/**
 * Describes a control without automatic mode; white balance overrides those fields afterwards.
 */
const slider = (
  control: CameraControl,
  currentValue: number,
  limits: VideoSliderRange | null | undefined,
  tooltip: string,
): ImageQualitySliderData => {
  const { min, max, stepSize } = known(limits);
  return {
    control,
    currentValue,
    autoEnabled: 0,
    isAvailable: true,
    hasAutoControl: false,
    autoControlTooltip: '',
    name: CameraControl[control],
    hasLumaraHdrAttached: control === CameraControl.CONTRAST,
    range: { min, max, stepSize },
    tooltip,
  };
};

export async function readImageQuality(
  devices: DevicesService,
  deviceId: string,
): Promise<ImageQualitySliderData[]> {
  // Filled in the order of the table, since the loop over the limits finds each value by its
  // index. One failing call rejects the whole reading, so there is no partial list.
  const values: number[] = [];
  for (const { level } of levelControls) values.push(known(await devices[`get${level}LevelAsync`](deviceId)));
  const { value, autoWB } = known(await devices.getWhiteBalanceAsync(deviceId));
  const sliders: ImageQualitySliderData[] = [];
  for (const [index, { control, level, tooltip }] of levelControls.entries()) {
    const limits = await devices[`get${level}LimitsAsync`](deviceId);
    sliders.push(slider(control, values[index], limits, tooltip));
  }
  const limits = await devices.getWhiteBalanceLimitsAsync(deviceId);
  const temperature = 'the temperature of the color white for a more natural color balance.';
  return [
    ...sliders,
    {
      ...slider(CameraControl.WHITEBALANCE, value, limits, `Adjusts ${temperature}`),
      name: 'White balance',
      hasAutoControl: true,
      autoControlTooltip: `Automatically adjusts ${temperature}`,
      autoEnabled: autoWB,
    },
  ];
}

/**
 * Stops at the first level that fails: if contrast is refused, brightness is already changed, and
 * saturation, sharpness and white balance aren't sent. Another try starts again with brightness.
 */
export async function writeImageQuality(
  devices: DevicesService,
  deviceId: string,
  data: ColorControlData,
): Promise<void> {
  // A device that is no longer attached counts as no video bar.
  const isVideoBar = devices.getDevice(deviceId)?.isAndroidVideoBar ?? false;
  for (const { level, isMeant } of levelControls) {
    const value = data[level.toLowerCase() as Lowercase<Level>];
    if (value !== undefined && isMeant(value, isVideoBar))
      await devices[`set${level}LevelAsync`](deviceId, value);
  }
  if (data.whiteBalance) await devices.setWhiteBalanceAsync(deviceId, data.whiteBalance);
}
