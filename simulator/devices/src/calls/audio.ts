/*
 * Answers the SDK's calls about the equalizer and the HID state. Each function gets the simulated
 * device first and reads or changes its state directly, so a later question sees what an earlier
 * call has set.
 */
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import { enumAPIReturnCode, type enumHidState } from '../vocabulary';

export interface Equalizer {
  isEnabled: boolean;
  bands: EqualizerBand[];
}

interface EqualizerBand {
  /** In hertz. */
  centerFrequency: number;
  /** In decibels, from minus `maxGain` to `maxGain`. */
  currentGain: number;
  maxGain: number;
}

export const audioCalls = {
  // Looks at the state itself rather than through `part`, so a device without an equalizer gets a
  // plain false.
  isEqualizerSupportedAsync: ({ state }: SimulatedDevice) => state.equalizer !== undefined,
  isEqualizerEnabledAsync: (device: SimulatedDevice) => device.part('equalizer').isEnabled,
  enableEqualizerAsync: (device: SimulatedDevice, enable: boolean): void => {
    device.part('equalizer').isEnabled = enable;
  },
  // Without `maxBands` the slice holds all bands; a number larger than the list does the same.
  getEqualizerParametersAsync: (device: SimulatedDevice, maxBands?: number) =>
    device.part('equalizer').bands.slice(0, maxBands),
  setEqualizerParametersAsync: (device: SimulatedDevice, gains: number[]): void => {
    const { bands } = device.part('equalizer');
    // There must be one gain for each band, within its limit both ways: with a `maxGain` of 6, -6
    // fits and 6.5 does not. NaN fails the comparison too.
    const fits =
      gains.length === bands.length && bands.every(({ maxGain }, band) => Math.abs(gains[band]) <= maxGain);
    // Thrown before the first band is changed, so a refused call leaves all gains as they were.
    if (!fits) throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
    bands.forEach((band, index) => (band.currentGain = gains[index]));
  },

  isQxHidStdHidSupportedAsync: ({ state }: SimulatedDevice) => state.hidState !== undefined,
  getHidWorkingStateAsync: (device: SimulatedDevice) => device.part('hidState'),
  setHidWorkingStateAsync: (device: SimulatedDevice, hidState: enumHidState): void => {
    // The result is not needed; asking first means that if `part` throws, no state is written.
    device.part('hidState');
    device.state.hidState = hidState;
  },
};
