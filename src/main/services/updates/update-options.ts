import {
  type DeviceFirmware,
  enumFirmwareOptionGUIDS as Option,
  type FirmwareUpdateOption,
  type MorvaDeviceSetting,
} from '@shared/models';

const option = (guid: Option, value: FirmwareUpdateOption['value']): FirmwareUpdateOption => ({
  guid,
  name: guid,
  value,
});

/** What the IT department prescribes goes before the user's choice, and that before what the device speaks now. */
export function completeOptions(
  device: DeviceFirmware,
  chosen: readonly FirmwareUpdateOption[],
  settings: readonly MorvaDeviceSetting[],
): FirmwareUpdateOption[] {
  return firstOfEach([...prescribedOptions(device), ...chosen, ...presentLanguage(device, settings)]);
}

/** For firmware from a file, of which nobody knows whether it speaks the device's present language. */
export const withPrescribed = (
  device: DeviceFirmware,
  chosen: readonly FirmwareUpdateOption[],
): FirmwareUpdateOption[] => firstOfEach([...prescribedOptions(device), ...chosen]);

const firstOfEach = (options: readonly FirmwareUpdateOption[]): FirmwareUpdateOption[] => [
  ...new Map(options.toReversed().map((one) => [one.guid, one])).values(),
];

function prescribedOptions(device: DeviceFirmware): FirmwareUpdateOption[] {
  const isInForce: Partial<Record<Option, boolean>> = {
    [Option.LANG]: device.isLanguagesOndrixManaged,
    [Option.REGION]: device.isRegionGroupsOndrixManaged,
  };
  return device.requiredUpdateOptions.flatMap(({ id, value }) => (isInForce[id] ? [option(id, value)] : []));
}

/** Firmware comes in one language: without a choice the device would forget its own. */
function presentLanguage(
  { languages = [] }: DeviceFirmware,
  settings: readonly MorvaDeviceSetting[],
): FirmwareUpdateOption[] {
  const spoken = settings.find(isLanguageRow)?.currValue;
  const isOffered = languages.some(({ id }) => String(id) === String(spoken));
  return isOffered ? [option(Option.LANG, spoken as FirmwareUpdateOption['value'])] : [];
}

const isLanguageRow = ({ groupName, name, helpText }: MorvaDeviceSetting): boolean =>
  groupName?.toLowerCase() === 'product information' &&
  (name?.toLowerCase() === 'language' || Boolean(helpText?.toLowerCase().includes('language')));
