/*
 * Runs small, hand-made lists of device rows through the steps that adapt them for the settings
 * view and checks which rows remain visible and what their choices do. Most of it concerns the
 * network choice that takes the place of the device's Ethernet and Wi-Fi switches: with both, with
 * Ethernet alone, and without a row to set Ethernet up. The last test covers edit buttons.
 */
import {
  customSettingGuids,
  DeviceSettingCustomControl,
  deviceSettingGuids,
  enumSettingCtrlType,
  enumSettingVisibility,
  type MorvaDeviceSetting,
} from '@shared/models';
import { expect, it } from 'vitest';

import { withCustomControl, withNetworkRows, withoutDeadButton } from './custom-settings';

const { ETHERNET_CONNECTION, ETHERNET_CONNECTION_EDIT, WLAN_CONNECTION } = deviceSettingGuids;
const { TOGGLE, EDITBUTTON } = enumSettingCtrlType;

const row = (guid: string, cntrlType: enumSettingCtrlType, more: Partial<MorvaDeviceSetting> = {}) =>
  ({ guid, cntrlType, ...more }) as MorvaDeviceSetting;

/** As cameras describe it: "on" of one connection turns the other off. */
const connection = (guid: string, other: string, currValue: number) =>
  row(guid, TOGGLE, {
    currValue,
    listKeyValue: [
      { key: 1, value: 'On', dependents: [{ GUID: other, enableFlag: false }] },
      { key: 0, value: 'Off', dependents: [{ GUID: other, enableFlag: true }] },
    ],
  });

/**
 * The order matters: `withoutDeadButton` looks at the control and edit types that
 * `withCustomControl` assigns. The untouched rows are passed along as well, because the rules and
 * the position of the network rows are worked out from them.
 */
const shown = (rows: MorvaDeviceSetting[]) =>
  withNetworkRows(
    rows.map((one) => withCustomControl(one, rows)),
    rows,
  ).map(withoutDeadButton);

// The second run reverses the values of both switches, so that code which relied on "on" being
// first would fail.
it.each([
  ['on', (row: MorvaDeviceSetting) => row],
  ['off', (row: MorvaDeviceSetting) => ({ ...row, listKeyValue: row.listKeyValue!.toReversed() })],
])('shows one choice of network in place of two switches that list "%s" first', (_first, listed) => {
  // Ethernet is off and Wi-Fi on, so the choice must start at Wi-Fi, whose key is the 2 expected
  // below. The Ethernet switch has index 1; the new rows take 1 and 2 and push it to 3.
  const rows = [
    row('other', TOGGLE),
    listed(connection(ETHERNET_CONNECTION, WLAN_CONNECTION, 0)),
    row(ETHERNET_CONNECTION_EDIT, EDITBUTTON),
    listed(connection(WLAN_CONNECTION, ETHERNET_CONNECTION, 1)),
  ];
  const list = shown(rows);
  const visible = list.filter(({ visibility }) => visibility !== enumSettingVisibility.HIDDEN);
  expect(visible.map(({ guid }) => guid)).toEqual([
    'other',
    customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_DROPDOWN,
    customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_BUTTON,
  ]);
  expect(list[1].currValue).toBe(2);

  // What each choice does to the two switches behind it.
  const switches = list[1].listKeyValue!.map(({ value, dependents }) => [
    value,
    Object.fromEntries(dependents!.map(({ GUID, enableFlag }) => [GUID, enableFlag])),
  ]);
  expect(Object.fromEntries(switches)).toMatchObject({
    Off: { [ETHERNET_CONNECTION]: false, [WLAN_CONNECTION]: false },
    Ethernet: { [ETHERNET_CONNECTION]: true, [WLAN_CONNECTION]: false },
    WiFi: { [ETHERNET_CONNECTION]: false, [WLAN_CONNECTION]: true },
  });
});

// No row names the Ethernet switch as its dependent here, so both effects must come from the
// program itself.
it('switches Ethernet off and on where there is nothing else', () => {
  const ethernet = row(ETHERNET_CONNECTION, TOGGLE, { currValue: 1 });
  const [type] = shown([ethernet, row(ETHERNET_CONNECTION_EDIT, EDITBUTTON)]);

  const effects = type.listKeyValue!.map(({ value, dependents }) => [
    value,
    dependents!.find(({ GUID }) => GUID === ETHERNET_CONNECTION)?.enableFlag,
  ]);
  expect(effects).toEqual([
    ['Off', false],
    ['Ethernet', true],
  ]);
});

// The row for editing Ethernet is missing, so the switch must stay a visible toggle and no rows
// are added.
it('offers no choice of network where the device has no Ethernet to set up', () => {
  expect(shown([connection(ETHERNET_CONNECTION, WLAN_CONNECTION, 1)])).toEqual([
    expect.objectContaining({ customCntrlType: DeviceSettingCustomControl.Toggle }),
  ]);
});

it('hides an edit button that the program has no dialog for', () => {
  const [known, unknown] = shown([row(deviceSettingGuids.PTZ_PRESET1, EDITBUTTON), row('new', EDITBUTTON)]);
  expect(known).toMatchObject({ customEditType: 'PTZPreset1' });
  expect(known.visibility).toBeUndefined();
  expect(unknown.visibility).toBe(enumSettingVisibility.HIDDEN);
});
