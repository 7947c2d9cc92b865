/*
 * Turns an update question into the controls shown before the update: dropdown lists for region
 * and voice language, and an on/off switch. The lists come from the device's own offer or, for an
 * update from a file, from what that file says of itself. Nothing is stored here: `withOption`
 * returns a new array, and the switch and the lists show a choice once that array is in the
 * question's device.
 */
import {
  type FirmwareLanguage,
  type FirmwareRegion,
  type FirmwareUpdateOption,
  ShowFirmwareUpdateStep as Step,
  enumFirmwareOptionGUIDS as Option,
  enumFirmwareOptionType,
} from '@shared/models';
import { type DropdownControlOption } from '../controls/forms/dropdown-control.component';
import { type UpdateQuestion } from './update-flow';

export interface OptionList {
  readonly guid: Option.REGION | Option.LANG;
  readonly label: string;
  readonly options: DropdownControlOption[];
  /**
   * Undefined when nothing has been chosen or the value isn't among those offered.
   */
  readonly chosen?: DropdownControlOption;
  readonly isManaged: boolean;
  readonly managedNote: string;
}

const regionName = ({ name, languages }: FirmwareRegion): string =>
  languages?.length ? `${name} (${languages.map(({ value }) => value).join(', ')})` : name;

/** The lists to choose from before an update: what the firmware to be installed offers. */
export function optionLists(question: UpdateQuestion): OptionList[] {
  const { device } = question;
  const { languages, regions } = offered(question);
  const list = (
    guid: OptionList['guid'],
    label: string,
    entries: [id: string | number, text: string][],
    isManaged = false,
  ): OptionList => {
    // A managed list ignores the user's own choice. If no entry is found, `value` stays undefined
    // and no option becomes active.
    const { value } =
      (isManaged
        ? device.requiredUpdateOptions.find(({ id }) => id === guid)
        : device.updateOptions.find((option) => option.guid === guid)) ?? {};
    // Compared as text, since an id may be a number and the value a string: 2 matches '2'.
    const options = entries.map(([id, text]) => ({
      id: Number(id),
      label: text,
      active: String(id) === String(value),
      disabled: false,
    }));
    const managedNote = `The selected ${guid === Option.LANG ? 'language' : 'language pack'} is managed by your organization`;
    return { guid, label, options, chosen: options.find(({ active }) => active), isManaged, managedNote };
  };
  return [
    list(
      Option.REGION,
      'Region',
      regions.map((region) => [region.id, regionName(region)]),
      device.isRegionGroupsOndrixManaged,
    ),
    list(
      Option.LANG,
      'Voice guidance language',
      languages.map(({ id, value }) => [id, value]),
      device.isLanguagesOndrixManaged,
    ),
  ].filter(({ options }) => options.length > 0);
}

/** Cameras are updated with their microphone on or off. */
export function microphoneSwitch({ step, device }: UpdateQuestion): FirmwareUpdateOption | undefined {
  if (step === Step.UpdateFromFile) return undefined;
  // Takes the first toggle whatever its guid, so it depends on `withOption` replacing an option in
  // place.
  return device.updateOptions.find(
    ({ firmwareOptionType }) => firmwareOptionType === enumFirmwareOptionType.TOGGLE,
  );
}

/** A choice takes the place of the former one. */
export const withOption = (
  options: readonly FirmwareUpdateOption[],
  chosen: FirmwareUpdateOption,
): FirmwareUpdateOption[] =>
  options.some(({ guid }) => guid === chosen.guid)
    ? options.map((option) => (option.guid === chosen.guid ? chosen : option))
    : [...options, chosen];

/**
 * True for an empty `wanted`; further options don't matter. Values are compared strictly, so 2
 * doesn't match '2'.
 */
export const hasAll = (
  options: readonly FirmwareUpdateOption[],
  wanted: readonly FirmwareUpdateOption[],
): boolean =>
  wanted.every(({ guid, value }) => options.some((option) => option.guid === guid && option.value === value));

function offered({ step, device, file }: UpdateQuestion): {
  languages: readonly FirmwareLanguage[];
  regions: readonly FirmwareRegion[];
} {
  const nothing = { languages: [], regions: [] };
  if (step !== Step.UpdateFromFile)
    return device.canModUpdateOptions || device.updateOptions.length > 0
      ? { languages: device.languages ?? [], regions: device.regionGroups ?? [] }
      : nothing;
  // Only the first release counts. Without a file or its info it is undefined, and both lists end
  // up empty.
  const [release] = file?.info?.releases ?? [];
  const languages = release?.languages ?? [];
  const regions = (release?.regionGroups ?? []).flatMap((group) => group.regions);
  // One list with a real choice brings the other along: two regions and one language show both
  // lists.
  return languages.length > 1 || regions.length > 1 ? { languages, regions } : nothing;
}
