/*
 * Answers questions about what a device is, from its serial number and features to its pictures.
 * Most answers come straight from the model, which the calls only read; the given name, the tune
 * pack and the USB state also depend on how the device is set or connected. A property or asset
 * that the device doesn't have ends in a `Refusal`.
 */
import {
  enumAPIReturnCode,
  enumDeviceFeature,
  enumDeviceProperty,
  enumSubDevice,
  enumUSBState,
  magicGUIDkeys,
} from '../vocabulary';
import type { SimulatedDevice } from '../device';
import { picture } from '../pictures';
import { Refusal } from '../refusal';

/** The settings that hold the name which the user gave to a device. */
const NAME_SETTINGS: string[] = [
  magicGUIDkeys.SETTING_CUSTOM_NAME_HEADSET,
  magicGUIDkeys.SETTING_CUSTOM_NAME_HEADSET_2,
  magicGUIDkeys.SETTING_CUSTOM_NAME_BASE,
  magicGUIDkeys.SETTING_CUSTOM_NAME_CONTROLLER,
  magicGUIDkeys.SETTING_CUSTOM_NAME_VIDEO,
];

export const identityCalls = {
  getSerialNumberAsync: ({ model }: SimulatedDevice) => model.ESN,
  getESNAsync: ({ model }: SimulatedDevice) => model.ESN,

  // The first settings row of the model with one of the name guids decides, so the order of the
  // model's rows matters if it has several.
  getUserDefinedDeviceNameAsync: (device: SimulatedDevice): string => {
    const row = device.model.settings.find(({ guid }) => NAME_SETTINGS.includes(guid));
    return row ? String(device.setting(row.guid)) : '';
  },

  // Callers pass the number of a feature, while `has` wants its name, so the enum is read
  // backwards.
  isFeatureSupportedAsync: (device: SimulatedDevice, feature: enumDeviceFeature) =>
    device.has(enumDeviceFeature[feature] as keyof typeof enumDeviceFeature),

  getSupportedFeaturesAsync: ({ model }: SimulatedDevice) =>
    model.features.map((name) => enumDeviceFeature[name]),

  getSubDevicePropertyAsync: (
    { state: { firmware } }: SimulatedDevice,
    subDevice: enumSubDevice,
    property: enumDeviceProperty,
  ): string => {
    // Any other pair of sub-device and property is refused, even the tune pack of another
    // sub-device.
    const isTunePack =
      subDevice === enumSubDevice.PRIMARY_HEADSET && property === enumDeviceProperty.FWVERSION_TUNEPACK;
    if (!isTunePack) throw new Refusal(enumAPIReturnCode.Not_Supported);
    return firmware.tunePack ?? '';
  },

  // A device that hangs on a parent has no USB plug in use, whatever its model says.
  getUSBStateAsync: ({ model, link }: SimulatedDevice) =>
    link?.parent ? enumUSBState.Unplugged : enumUSBState[model.usb ?? 'USB_2_0_HighSpeed'],

  getImagePathAsync: ({ model }: SimulatedDevice) => picture(model.picture),
  getImageThumbnailPathAsync: ({ model }: SimulatedDevice) => picture(model.picture),
  getNamedAssetAsync: ({ model }: SimulatedDevice, name: string): string => {
    const asset = model.assets?.[name];
    if (!asset) throw new Refusal(enumAPIReturnCode.No_Information);
    return picture(asset);
  },

  getPanicsAsync: (): string[] => [],
  rebootDeviceAsync: (device: SimulatedDevice) => device.restart(),
};
