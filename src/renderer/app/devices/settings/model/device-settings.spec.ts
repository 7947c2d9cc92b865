/*
 * Pins down how DeviceSettings turns rows and user entries into changes for the device, and how
 * tabsOf() groups rows. Small builders make rows with just the fields a case needs; each test then
 * chains edit(), loaded(), managedBy() or written() and looks at the changes or at a single shown
 * row. The cases cover edits, refused entries, rows that depend on others, and the network type,
 * whose choice is written as two switches.
 */
import {
  type DependentControl,
  type MorvaDeviceSetting,
  type SettingValidationRule,
  customSettingGuids,
  deviceSettingGuids,
  enumSettingDataType,
  magicGUIDkeys,
} from '@shared/models';
import { DeviceSettings } from './device-settings';
import { tabsOf } from './setting-tabs';

const { ETHERNET_CONNECTION, WLAN_CONNECTION, ONDRIX_MANAGEMENT } = deviceSettingGuids;
const NETWORK_TYPE = customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_DROPDOWN;

/**
 * The type of `currValue` decides the data type: 1 makes a number row, '1' a text row. The name
 * equals the guid, so hints can be checked by guid, and `more` comes last to override any default.
 */
const row = (guid: string, currValue: string | number, more: Partial<MorvaDeviceSetting> = {}) =>
  ({
    guid,
    name: guid,
    groupName: 'General',
    currValue,
    settingDataType: enumSettingDataType[typeof currValue === 'number' ? 'NUMBER' : 'STRING'],
    ...more,
  }) as MorvaDeviceSetting;

/** A row whose options 0, 1 … have these effects: "-x" switches x off, "+x" on. */
const controlling = (guid: string, currValue: number, effects: string[][], more = {}) =>
  row(guid, currValue, {
    isDepedentsetting: true,
    listKeyValue: effects.map((texts, key) => ({
      key,
      value: String(key),
      dependents: texts.map((text): DependentControl => ({
        GUID: text.slice(1),
        enableFlag: text[0] === '+',
      })),
    })),
    ...more,
  });

/**
 * The device holds 'old', and the default rule refuses nothing: a maxLength of 0 means no limit,
 * as '42' passes with it below. Each case then tightens only what it tests.
 */
const text = (guid: string, rule: Partial<SettingValidationRule>, more = {}) =>
  row(guid, 'old', {
    isValidationSupport: true,
    validationRule: { minLength: 0, maxLength: 0, regExp: '', errorMessage: 'Digits only', ...rule },
    ...more,
  });

const settings = (...rows: MorvaDeviceSetting[]) => DeviceSettings.none.loaded(rows);
const changes = (edited: DeviceSettings) => edited.changed.map(({ guid, currValue }) => [guid, currValue]);
/**
 * A missing guid yields undefined despite the `!`, so a test that reads a property of it fails
 * there.
 */
const shown = (edited: DeviceSettings, guid: string) =>
  edited.rows.find(({ setting }) => setting.guid === guid)!;

describe('Edits of device settings', () => {
  it('are what differs from the device, in the type that the device keeps', () => {
    // '2' becomes the number 2 because the row holds a number, '  new ' loses its blanks, and
    // `tone` ends at the 0 that the device already has, so it is no change.
    const edited = settings(row('level', 1), row('name', 'old'), row('tone', 0))
      .edit('level', '2')
      .edit('name', '  new ')
      .edit('tone', 1)
      .edit('tone', 0);

    expect(changes(edited)).toEqual([
      ['level', 2],
      ['name', 'new'],
    ]);
    expect(changes(edited.edit('name', 'old').edit('level', 1))).toEqual([]);
  });

  it('survive fresh rows, and end with those that the device has taken', () => {
    // Three edits, of which `c` is dropped with its row at the reload. The edit of `b` to 2 stands
    // although the device now reports 5.
    const edited = settings(row('a', 1), row('b', 1), row('c', 1)).edit('a', 2).edit('b', 2).edit('c', 2);

    const reloaded = edited.loaded([row('a', 1), row('b', 5)]);
    expect(changes(reloaded)).toEqual([
      ['a', 2],
      ['b', 2],
    ]);

    const saved = reloaded.written([row('a', 2)]);
    expect(changes(saved)).toEqual([['b', 2]]);
    // The edit of `a` ended when it was written, so a later 7 from the device is no conflict. `b`
    // ends because the device now holds the very value of the edit.
    expect(changes(saved.loaded([row('a', 7), row('b', 2)]))).toEqual([]);
  });

  it('never touch what the organisation prescribes, not even when it does so later', () => {
    // `a` is edited before it is managed and `b` after; neither reaches the changes, and `a` shows
    // the device's 1 again.
    const edited = settings(row('a', 1), row('b', 1)).edit('a', 2).managedBy(['a', 'b']).edit('b', 2);

    expect(changes(edited)).toEqual([]);
    expect(shown(edited, 'a')).toMatchObject({ value: 1, isLocked: true, isDisabled: true });
    expect(shown(edited.managedBy([]), 'a')).toMatchObject({ isLocked: false, isDisabled: false });
  });

  it('choose the idle screen with the text for it, whose blanks count', () => {
    const { SETTING_IDLE_SCREEN_ID: screen, SETTING_IDLE_SCREEN_TEXT: words } = magicGUIDkeys;

    // Only the text is edited, yet the screen moves from 0 to 2 along with it. The leading blanks
    // stay, unlike those of an ordinary text row.
    const edited = settings(row(screen, 0), row(words, '')).edit(words, '  Hello');

    expect(changes(edited)).toEqual([
      [screen, 2],
      [words, '  Hello'],
    ]);
  });
});

describe('Entries', () => {
  // Lengths are measured in UTF-8 bytes: four é of 2 bytes, a blank and five letters make 14,
  // which is over 10, while four emoji of 4 bytes just fit into 16. Blanks alone count as empty,
  // and a pattern that does not compile refuses nothing.
  it.each<[string, Partial<SettingValidationRule>, string, string | undefined]>([
    ['blanks only', { minLength: 1 }, '   ', 'Must contain at least one character'],
    ['10 characters of 14 bytes', { maxLength: 10 }, 'éééé abcde', 'Cannot contain more than 10 characters'],
    ['5 emoji of 20 bytes', { maxLength: 16 }, '🎧🎧🎧🎧🎧', 'Cannot contain more than 16 characters'],
    ['4 emoji of 16 bytes', { maxLength: 16 }, '🎧🎧🎧🎧', undefined],
    ['a pattern that fits', { regExp: '^\\d*$' }, '42', undefined],
    ['a pattern that does not fit', { regExp: '^\\d*$' }, 'x', 'Digits only'],
    ['a pattern that is none', { regExp: '(' }, 'x', undefined],
  ])('%s', (_case, rule, entry, reason) => {
    const edited = settings(text('field', rule)).edit('field', entry);

    expect(shown(edited, 'field').refused?.reason).toBe(reason);
    expect(edited.hasRefusals).toBe(reason !== undefined);
    // A refused entry stays out of the changes altogether.
    expect(changes(edited)).toEqual(reason ? [] : [['field', entry]]);
  });

  it('that are refused leave the last good one, and each row its own message', () => {
    const digits = { regExp: '^\\d*$' };
    // `a` gets a good entry before the bad one, so '12' remains its change while '12x' is kept as
    // the refused text. `b` never had a good entry and has no change.
    const edited = settings(text('a', digits), text('b', { ...digits, errorMessage: 'No letters' }))
      .edit('a', '12')
      .edit('a', '12x')
      .edit('b', 'x');

    expect(changes(edited)).toEqual([['a', '12']]);
    expect(shown(edited, 'a').refused).toEqual({ text: '12x', reason: 'Digits only' });
    expect(shown(edited, 'b').refused?.reason).toBe('No letters');
    expect(edited.edit('a', '3').edit('b', '4').hasRefusals).toBe(false);
  });

  it('that are refused are edits too, unless the device holds the very same', () => {
    const refused = settings(text('field', { regExp: '^\\d*$' })).edit('field', 'new');
    expect(refused).toMatchObject({ isEdited: true, hasRefusals: true });
    // 'old' does not fit the digits pattern either, but it is what the device holds, so it is
    // accepted and the edit ends.
    expect(refused.edit('field', 'old')).toMatchObject({ isEdited: false, hasRefusals: false });
  });

  it('that are refused no longer count once their row is prescribed or gone', () => {
    // A number row refuses 'x' without any validation rule. Such a refusal would block saving, so
    // it must not outlive a row that the user can no longer correct.
    const refused = settings(row('a', 1), row('b', 1)).edit('a', 'x');
    expect(refused.hasRefusals).toBe(true);
    expect(refused.managedBy(['a']).hasRefusals).toBe(false);
    expect(refused.loaded([row('b', 1)]).hasRefusals).toBe(false);
  });

  it('that are no number never reach a number', () => {
    const edited = settings(row('level', 1)).edit('level', 'loud');
    expect([changes(edited), shown(edited, 'level').refused?.reason]).toEqual([[], 'Must be a number']);
  });

  it('of rows without a check are all fine', () => {
    // The minimum of 9 would refuse an empty entry, but the rule is ignored while
    // isValidationSupport is false.
    const unchecked = text('field', { minLength: 9 }, { isValidationSupport: false });
    expect(changes(settings(unchecked).edit('field', ''))).toEqual([['field', '']]);
  });
});

describe('Rows that depend on others', () => {
  it('stay off until the last row that switches them off lets go, and say which', () => {
    // A at option 0 and B at option 1 both switch the target off. Only B is named with its tab,
    // because A is in the same group as the target.
    const start = settings(
      controlling('A', 0, [['-target'], ['+target']]),
      controlling('B', 1, [['+target'], ['-target']], { groupName: 'Audio' }),
      row('target', 1),
    );
    expect(shown(start, 'target')).toMatchObject({
      isDisabled: true,
      hint: 'This setting is disabled due to the A setting or the B setting in the Audio tab.',
    });

    // A lets go, but B still holds the target; it becomes usable only when B moves to 0 as well.
    const one = start.edit('A', 1);
    expect(shown(one, 'target').hint).toBe('This setting is disabled due to the B setting in the Audio tab.');
    expect(shown(one.edit('B', 0), 'target')).toMatchObject({ isDisabled: false, hint: '' });
  });

  it('stay off when they are managed', () => {
    // Option 1 switches the row on, yet being managed keeps it disabled. The hint stays empty even
    // at option 0, where a dependency would otherwise be given as the reason.
    const rows = settings(controlling('A', 1, [['-managed'], ['+managed']]), row('managed', 1)).managedBy([
      'managed',
    ]);

    expect(shown(rows, 'managed')).toMatchObject({ isDisabled: true, hint: '' });
    expect(shown(rows.edit('A', 0), 'managed').hint).toBe('');
  });

  it('stay as they came only while no option speaks of them', () => {
    const rows = settings(
      controlling('framing', 0, [['-speed'], []]),
      row('speed', 1, { __disable: true }),
      row('broken', 1, { __disable: true }),
    );
    const usable = (edited: DeviceSettings) =>
      ['speed', 'broken'].filter((guid) => !shown(edited, guid).isDisabled);

    expect(usable(rows)).toEqual([]);
    // Option 1 says nothing of `speed`, but option 0 does, and that is enough for the dependency
    // to replace its __disable flag. No option mentions `broken`, so its flag stands.
    expect(usable(rows.edit('framing', 1))).toEqual(['speed']);
  });

  describe('of the network type', () => {
    const [noEthernet, ethernet] = [`-${ETHERNET_CONNECTION}`, `+${ETHERNET_CONNECTION}`];
    const [noWlan, wlan] = [`-${WLAN_CONNECTION}`, `+${WLAN_CONNECTION}`];
    const management = `+${ONDRIX_MANAGEMENT}`;
    // Option 0 is no network, 1 Ethernet and 2 WLAN; the other two arguments are what the device's
    // own switches hold, which need not agree with the type.
    const device = (type: number, hasEthernet: number, hasWlan: number) =>
      settings(
        controlling(
          NETWORK_TYPE,
          type,
          [
            [noEthernet, noWlan, management],
            [ethernet, noWlan, management],
            [noEthernet, wlan, management],
          ],
          { isKvuOnlySetting: true },
        ),
        row(ETHERNET_CONNECTION, hasEthernet),
        row(WLAN_CONNECTION, hasWlan),
        row(ONDRIX_MANAGEMENT, 0),
      );

    it('are the two switches, and only once the user has chosen', () => {
      const loaded = device(1, 1, 0);
      expect(changes(loaded)).toEqual([]);
      // The type itself is not among the changes; moving from 1 to 2 is written as Ethernet 0 and
      // WLAN 1.
      expect(changes(loaded.edit(NETWORK_TYPE, 2))).toEqual([
        [ETHERNET_CONNECTION, 0],
        [WLAN_CONNECTION, 1],
      ]);
    });

    it('are as before when the user goes back, even if both were on', () => {
      // Option 1 would switch WLAN off, but returning to the original choice brings back the
      // original state, so WLAN keeps its 1 and nothing is written.
      expect(changes(device(1, 1, 1).edit(NETWORK_TYPE, 0).edit(NETWORK_TYPE, 1))).toEqual([]);
    });

    it('stay as they are when one of them is prescribed', () => {
      // Either switch being prescribed locks the whole choice, since a new type would have to
      // change both.
      for (const prescribed of [ETHERNET_CONNECTION, WLAN_CONNECTION]) {
        const managed = device(1, 1, 0).managedBy([prescribed]);
        expect(shown(managed, NETWORK_TYPE)).toMatchObject({ isLocked: true, isDisabled: true });
        expect(changes(managed.edit(NETWORK_TYPE, 0))).toEqual([]);
      }
      // Each option also names the management row, but that one does not lock the type.
      expect(shown(device(1, 1, 0).managedBy([ONDRIX_MANAGEMENT]), NETWORK_TYPE).isLocked).toBe(false);
    });
  });
});

it('Tabs follow the first row of each group, whatever its spelling', () => {
  // Groups are matched without regard to case. The first spelling gives the title, tabs come in
  // order of first appearance, and rows keep their order within a tab.
  const groups = ['General', 'Audio', 'GENERAL', 'Calls', 'audio'];
  expect(tabsOf(groups, (group) => group)).toEqual([
    { title: 'General', rows: ['General', 'GENERAL'] },
    { title: 'Audio', rows: ['Audio', 'audio'] },
    { title: 'Calls', rows: ['Calls'] },
  ]);
});
