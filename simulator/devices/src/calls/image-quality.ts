/*
 * Reads and changes the picture settings in a device's camera part. Small factories build the
 * calls for the plain levels, one per setting, while white balance has its own setter because it
 * is an object. Setters change the current image in place, whereas a reset or a preset replaces it
 * as a whole.
 */
import type { SimulatedDevice } from '../device';
import type { enumAutoWhiteBalance, enumColorControlPreset } from '../vocabulary';
import { factoryCamera, within } from './camera';

export interface WhiteBalance {
  value: number;
  autoWB: enumAutoWhiteBalance | boolean;
}

export interface ImageQuality {
  contrast: number;
  brightness: number;
  sharpness: number;
  saturation: number;
  whiteBalance: WhiteBalance;
}

/**
 * The type parameter ties the result to the name: 'contrast' gives a number, 'whiteBalance' the
 * whole object.
 */
const readImage =
  <Name extends keyof ImageQuality>(name: Name) =>
  (device: SimulatedDevice): ImageQuality[Name] =>
    device.part('camera').image[name];

const readImageLimits = (name: keyof ImageQuality) => (device: SimulatedDevice) =>
  device.part('camera').imageLimits[name];

const writeImage =
  (name: Exclude<keyof ImageQuality, 'whiteBalance'>) => (device: SimulatedDevice, level: number) => {
    const { image, imageLimits } = device.part('camera');
    // The level passes through `within` with the limits of the same name before it is stored.
    image[name] = within(imageLimits[name], level);
  };

export const imageQualityCalls = {
  getContrastLevelAsync: readImage('contrast'),
  getBrightnessLevelAsync: readImage('brightness'),
  getSharpnessLevelAsync: readImage('sharpness'),
  getSaturationLevelAsync: readImage('saturation'),
  getWhiteBalanceAsync: readImage('whiteBalance'),
  getContrastLimitsAsync: readImageLimits('contrast'),
  getBrightnessLimitsAsync: readImageLimits('brightness'),
  getSharpnessLimitsAsync: readImageLimits('sharpness'),
  getSaturationLimitsAsync: readImageLimits('saturation'),
  getWhiteBalanceLimitsAsync: readImageLimits('whiteBalance'),
  setContrastLevelAsync: writeImage('contrast'),
  setBrightnessLevelAsync: writeImage('brightness'),
  setSharpnessLevelAsync: writeImage('sharpness'),
  setSaturationLevelAsync: writeImage('saturation'),
  setWhiteBalanceAsync: (device: SimulatedDevice, { value, autoWB }: WhiteBalance): void => {
    const { image, imageLimits } = device.part('camera');
    // Only the value is held against the limits; `autoWB` is stored as given.
    image.whiteBalance = { value: within(imageLimits.whiteBalance, value), autoWB };
  },
  resetImageQualityControls: (device: SimulatedDevice): void => {
    device.part('camera').image = factoryCamera(device).image;
  },
  storeColorControlPresetAsync: (device: SimulatedDevice, _slot: enumColorControlPreset): void => {
    const camera = device.part('camera');
    // The copy keeps the preset apart from later changes: store at contrast 50, set 70, and the
    // preset still holds 50.
    camera.imagePreset = structuredClone(camera.image);
  },
  applyColorControlPresetAsync: (device: SimulatedDevice, _slot: enumColorControlPreset): void => {
    const camera = device.part('camera');
    // Copied again, or the next setter would change the preset too. There is one preset per
    // device, whichever slot is named, and the factory image steps in until one is stored.
    camera.image = structuredClone(camera.imagePreset ?? factoryCamera(device).image);
  },
};
