/*
 * Adapts the rows that a device reports to what the settings view can show. `withCustomControl`
 * gives a row its control from a table of rules or, failing that, from its type; `withNetworkRows`
 * then adds a network choice whose options drive the hidden switches, and `withoutDeadButton`
 * hides edit buttons left without a dialog. The functions return copies and leave the given rows
 * as they are. Both the rule for the Ethernet switch and `withNetworkRows` test for the same pair
 * of rows, so the switch disappears exactly when the choice replaces it.
 */
import {
  customSettingGuids,
  CustomSettingDropdown,
  type DependentControl,
  DeviceSettingCustomControl,
  deviceSettingGuids,
  deviceSettingsEnumToNameMap,
  EditButtonTypes,
  enumSettingCtrlType,
  enumSettingVisibility,
  type ListKeyValue,
  type MorvaDeviceSetting,
} from '@shared/models';

/** Rows of the program's own hold only what the settings view reads of them. */
type OwnRow = Partial<MorvaDeviceSetting>;

/**
 * Type and guid must both match, and `onlyIf`, where present, must hold for the whole list of
 * settings. `overrides` are then laid over the row.
 */
interface SettingRule {
  readonly cntrlType: enumSettingCtrlType;
  readonly guid: deviceSettingGuids;
  readonly onlyIf?: (settings: readonly MorvaDeviceSetting[]) => boolean;
  readonly overrides: Partial<MorvaDeviceSetting>;
}

/**
 * `more` is spread last, so it can replace the texts that the device sent, or even the two fields
 * set here.
 */
const editButton = (
  customEditType: EditButtonTypes,
  more: Partial<MorvaDeviceSetting> = {},
): Partial<MorvaDeviceSetting> => ({
  customCntrlType: DeviceSettingCustomControl.EditButton,
  customEditType,
  ...more,
});

/**
 * The switch and its edit button. A device counts as one that can be set up for Ethernet only if
 * it reports both.
 */
const ethernetRows = [deviceSettingGuids.ETHERNET_CONNECTION, deviceSettingGuids.ETHERNET_CONNECTION_EDIT];

/**
 * Compares the number of matching rows with the number of guids, so it relies on a guid occurring
 * once in the settings. For `ethernetRows`, a device with switch and button gives 2 of 2; one with
 * the switch alone gives 1 of 2 and fails.
 */
const doGuidsExistsInSettings = (
  guids: readonly string[],
  settings: readonly Pick<MorvaDeviceSetting, 'guid'>[],
): boolean => settings.filter(({ guid }) => guids.includes(guid)).length === guids.length;

/** Settings that the program shows in its own way. The first rule that fits a row is the only one applied. */
const deviceSettingsCustomControlsConfig: readonly SettingRule[] = [
  {
    cntrlType: enumSettingCtrlType.EDITBUTTON,
    guid: deviceSettingGuids.ONDRIX_URL,
    overrides: editButton(EditButtonTypes.OndrixUrl, { btnText: 'Configure' }),
  },
  {
    cntrlType: enumSettingCtrlType.EDITBUTTON,
    guid: deviceSettingGuids.WHITEBOARD_SETUP,
    overrides: editButton(EditButtonTypes.WhiteboardSetup, { btnText: 'Set up' }),
  },
  {
    // The "Network type" row drives this switch and the next.
    cntrlType: enumSettingCtrlType.TOGGLE,
    guid: deviceSettingGuids.ETHERNET_CONNECTION,
    // Without the edit button no network choice is added, and hiding the switch would leave no
    // control for Ethernet.
    onlyIf: (settings) => doGuidsExistsInSettings(ethernetRows, settings),
    overrides: { visibility: enumSettingVisibility.HIDDEN },
  },
  {
    cntrlType: enumSettingCtrlType.TOGGLE,
    guid: deviceSettingGuids.WLAN_CONNECTION,
    overrides: { visibility: enumSettingVisibility.HIDDEN },
  },
  {
    cntrlType: enumSettingCtrlType.DROPDOWN,
    guid: deviceSettingGuids.BLUETOOTH_PAIRINGS_EDIT,
    overrides: editButton(EditButtonTypes.BluetoothPairings, {
      btnText: 'View/edit',
      name: 'Paired devices',
      helpText: 'View or edit the list of paired devices.',
    }),
  },
  {
    cntrlType: enumSettingCtrlType.EDITBUTTON,
    guid: deviceSettingGuids.ROOM_BOUNDARY_SETUP,
    overrides: editButton(EditButtonTypes.RoomBoundarySetup, { btnText: 'Set up' }),
  },
  {
    cntrlType: enumSettingCtrlType.EDITBUTTON,
    guid: deviceSettingGuids.ROOM_BOUNDARY_SELECT_TEMPLATE,
    overrides: editButton(EditButtonTypes.RoomBoundarySelectTemplate, { btnText: 'Select' }),
  },
  {
    cntrlType: enumSettingCtrlType.EDITBUTTON,
    guid: deviceSettingGuids.PTZ_PRESET1,
    overrides: editButton(EditButtonTypes.PTZPreset1),
  },
  {
    cntrlType: enumSettingCtrlType.EDITBUTTON,
    guid: deviceSettingGuids.PTZ_PRESET2,
    overrides: editButton(EditButtonTypes.PTZPreset2),
  },
  {
    cntrlType: enumSettingCtrlType.EDITBUTTON,
    guid: deviceSettingGuids.IMAGEQUALITY,
    overrides: editButton(EditButtonTypes.ImageQuality),
  },
];

/**
 * `settings` has to be the device's complete list, since a rule may depend on rows other than this
 * one.
 */
export function withCustomControl(
  row: MorvaDeviceSetting,
  settings: readonly MorvaDeviceSetting[],
): MorvaDeviceSetting {
  const rule = deviceSettingsCustomControlsConfig.find(
    ({ cntrlType, guid, onlyIf }) =>
      row.cntrlType === cntrlType && row.guid === guid && (onlyIf?.(settings) ?? true),
  );
  // A rule replaces the default instead of adding to it. Rules that merely hide a row therefore
  // set no control type.
  const overrides = rule?.overrides ?? { customCntrlType: deviceSettingsEnumToNameMap[row.cntrlType] };
  return { ...row, ...overrides };
}

/** An edit button of the device for which the program has no dialog would do nothing. */
export const withoutDeadButton = (row: MorvaDeviceSetting): MorvaDeviceSetting =>
  row.cntrlType === enumSettingCtrlType.EDITBUTTON &&
  row.customCntrlType === DeviceSettingCustomControl.EditButton &&
  !row.customEditType
    ? { ...row, visibility: enumSettingVisibility.HIDDEN }
    : row;

/**
 * Has no guid, so the name, made from that of a setting, is what tells one divider from another.
 */
export const createHorizontalDivider = (groupName: string, settingName: string) =>
  ({
    name: `divider_${settingName}`,
    customCntrlType: DeviceSettingCustomControl.HorizontalDivider,
    cntrlType: enumSettingCtrlType.HORZRULER,
    groupName,
    helpText: '',
    __locked: false,
  }) satisfies OwnRow as MorvaDeviceSetting;

export const createRegistrationSetting = (groupName: string, link: string) =>
  ({
    groupName,
    name: 'Product registration',
    customCntrlType: DeviceSettingCustomControl.ExternalLink,
    cntrlType: enumSettingCtrlType.LABEL,
    __locked: false,
    helpText: 'Register your Morva product to receive news, deals and tips sent directly to your inbox.',
    link,
    linkText: 'Register your product',
  }) satisfies OwnRow as MorvaDeviceSetting;

/**
 * Takes the link first, whereas `createRegistrationSetting` takes the group first. Both are
 * strings, so the compiler doesn't notice when they are swapped.
 */
export const createRegulatorySetting = (link: string, groupName: string) =>
  ({
    groupName,
    name: 'Regulatory certification',
    customCntrlType: DeviceSettingCustomControl.ExternalLink,
    cntrlType: enumSettingCtrlType.LABEL,
    __locked: false,
    helpText: '',
    link,
    linkText: 'View PDF',
  }) satisfies OwnRow as MorvaDeviceSetting;

/** Puts the two network rows in front of the device's Ethernet switch, when the device can be set up for Ethernet. */
export function withNetworkRows(
  rows: MorvaDeviceSetting[],
  deviceRows: readonly MorvaDeviceSetting[],
): MorvaDeviceSetting[] {
  if (!doGuidsExistsInSettings(ethernetRows, deviceRows)) return rows;
  // The index is found in `deviceRows` but used in `rows`. The two lists must therefore match in
  // order up to this switch: rows may be replaced before this call, but not added, removed or
  // sorted.
  const position = deviceRows.findIndex(({ guid }) => guid === deviceSettingGuids.ETHERNET_CONNECTION);
  if (position < 0) return rows;
  const wlan = deviceRows.find(({ guid }) => guid === deviceSettingGuids.WLAN_CONNECTION);
  return rows.toSpliced(position, 0, ...createConnectionDropdownAndEditSetting(deviceRows[position], wlan));
}

/**
 * A missing row counts as off, just like a value of 0.
 */
const isOn = (row: MorvaDeviceSetting | undefined): boolean => Boolean(row?.currValue);

/** One row for what the device holds as two switches, and a button for the details. */
function createConnectionDropdownAndEditSetting(
  ethernet: MorvaDeviceSetting,
  wlan?: MorvaDeviceSetting,
): MorvaDeviceSetting[] {
  const { OFF, ETHERNET, WLAN } = CustomSettingDropdown;
  // Ethernet comes first: if a device reports both switches as on, the choice shows Ethernet.
  const chosen = isOn(ethernet) ? ETHERNET : isOn(wlan) ? WLAN : OFF;
  // The device excludes one connection by the other: "on" of each switch turns the other switch off, "off" turns it on.
  const [ethernetOn, ethernetOff] = dependentsOf(ethernet);
  // With Ethernet alone there is nothing to exclude, and no row names its switch.
  const [wlanOn, wlanOff] = wlan ? dependentsOf(wlan) : [ethernetIs(false), ethernetIs(true)];

  // Each option joins what the switches would do to one another. "Off" takes the "on" lists of
  // both: Ethernet's turns Wi-Fi off and Wi-Fi's turns Ethernet off. "Ethernet" takes Ethernet's
  // "on" list, which turns Wi-Fi off, and Wi-Fi's "off" list, which turns Ethernet on. Where there
  // is no Wi-Fi, `ethernetIs` supplies the part that acts on Ethernet.
  const listKeyValue = [
    option(OFF, ethernetOn, managementRows(false), wlanOn),
    option(ETHERNET, ethernetOn, managementRows(true), wlanOff),
  ];
  // The mirror image of "Ethernet": its "off" list turns Wi-Fi on, and Wi-Fi's "on" list turns
  // Ethernet off.
  if (wlan) listKeyValue.push(option(WLAN, ethernetOff, wlanOn, managementRows(true)));

  // `currValue` must be the key of one of the options above. It can't be that of Wi-Fi when that
  // option is missing, because `isOn` is false without a Wi-Fi row.
  const type: OwnRow = {
    guid: customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_DROPDOWN,
    name: 'Network type',
    customCntrlType: DeviceSettingCustomControl.Dropdown,
    groupName: 'General',
    helpText: 'Select the network connection type.',
    __locked: false,
    isDepedentsetting: true,
    isKvuOnlySetting: true,
    currValue: chosen.key,
    listKeyValue,
  };
  // `managementRows` refers to this guid, which is how the button gets disabled while "Off" is
  // chosen.
  const details: OwnRow = {
    guid: customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_BUTTON,
    name: 'Network settings',
    btnText: 'Configure',
    helpText: 'Configure the network connection.',
    customCntrlType: DeviceSettingCustomControl.EditButton,
    groupName: 'General',
    isKvuOnlySetting: true,
    customEditType: EditButtonTypes.ConnectionSetup,
  };
  return [type, details] as MorvaDeviceSetting[];
}

/** Of "on" and of "off", in whichever order the device lists them. */
const dependentsOf = ({ listKeyValue = [] }: MorvaDeviceSetting): DependentControl[][] =>
  [true, false].map(
    (isOn) => listKeyValue.find(({ key }) => Boolean(Number(key)) === isOn)?.dependents ?? [],
  );

/**
 * Has the shape of a dependents list, so it can stand in for one that a Wi-Fi switch would have
 * brought along.
 */
const ethernetIs = (isOn: boolean): DependentControl[] => [
  { GUID: deviceSettingGuids.ETHERNET_CONNECTION, enableFlag: isOn },
];

/** The management service can always be switched off; the rest needs a network. */
const managementRows = (hasNetwork: boolean): DependentControl[] => [
  { GUID: deviceSettingGuids.ONDRIX_MANAGEMENT, enableFlag: true },
  { GUID: deviceSettingGuids.ONDRIX_URL, enableFlag: hasNetwork },
  {
    GUID: customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_BUTTON,
    enableFlag: hasNetwork,
  },
];

/**
 * The count is taken from the joined list and so can't differ from it. If each switch names the
 * other as its one dependent, "Ethernet" gets 1 + 3 + 1 = 5 entries.
 */
function option(
  { key, value }: { key: number; value: string },
  ...lists: DependentControl[][]
): Required<ListKeyValue> {
  const dependents = lists.flat();
  return { key, value, dependentcount: dependents.length, dependents };
}
