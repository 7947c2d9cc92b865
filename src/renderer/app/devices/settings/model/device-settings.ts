import {
  type MorvaDeviceSetting,
  customSettingGuids,
  deviceSettingGuids,
  magicGUIDkeys,
} from '@shared/models';
import { dependentsOf, describeDependency, switchedBy, switchedOffBy } from './dependencies';
import { type SettingValue, isRefusal, readInput } from './setting-value';

/** A row as it is shown. */
export interface SettingRow {
  readonly setting: MorvaDeviceSetting;
  readonly value: SettingValue;
  /** What the field of a refused entry holds, and why it was refused. */
  readonly refused?: { readonly text: string; readonly reason: string };
  /** The organisation prescribes the value. */
  readonly isLocked: boolean;
  readonly isDisabled: boolean;
  /** Which rows switch this one off. */
  readonly hint: string;
}

/** The idle screen of a base shows a text. */
const IDLE_SCREEN_TEXT = 2;

const NETWORK_TYPE = customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_DROPDOWN;

/** The two switches that the row "Network type" stands for. */
const networkSwitches: readonly string[] = [
  deviceSettingGuids.ETHERNET_CONNECTION,
  deviceSettingGuids.WLAN_CONNECTION,
];

interface State {
  /** The rows as the device has them. */
  settings: readonly MorvaDeviceSetting[];
  /** Ids of the rows that the organisation prescribes. */
  managed: ReadonlySet<string>;
  /** What the user has changed and not saved, by row: only what differs, and only where it may. */
  edits: ReadonlyMap<string, SettingValue>;
  /** What the user has entered and cannot be written, by row, where it may be changed. */
  refusals: ReadonlyMap<string, { text: string; reason: string }>;
}

/**
 * The settings of one device while the user edits them. What a row shows, whether it can be changed and what has to be
 * written all follows from the rows, the prescribed ones and the user's edits; each change gives a new object.
 */
export class DeviceSettings {
  private constructor(private readonly state: State) {}

  static readonly none = new DeviceSettings({
    settings: [],
    managed: new Set(),
    edits: new Map(),
    refusals: new Map(),
  });

  /** Fresh rows from the device. What the user has edited meanwhile stays edited. */
  loaded(settings: readonly MorvaDeviceSetting[]): DeviceSettings {
    return this.with({ settings });
  }

  managedBy(guids: readonly string[]): DeviceSettings {
    // Any choice of network sets both switches.
    const isNetworkManaged = guids.some((guid) => networkSwitches.includes(guid));
    return this.with({ managed: new Set(isNetworkManaged ? [...guids, NETWORK_TYPE] : guids) });
  }

  /** These values have reached the device. */
  written(rows: readonly Pick<MorvaDeviceSetting, 'guid' | 'currValue'>[]): DeviceSettings {
    const values = new Map(rows.map(({ guid, currValue }) => [guid, currValue]));
    return this.with({
      settings: this.state.settings.map((setting) => ({
        ...setting,
        currValue: values.get(setting.guid) ?? setting.currValue,
      })),
    });
  }

  /** The user has typed or chosen something. */
  edit(guid: string, input: SettingValue): DeviceSettings {
    const setting = this.find(guid);
    if (!setting || this.isLocked(guid)) return this;
    // Some devices hold what their own rule forbids; going back to it is fine.
    const value = input === setting.currValue ? input : readInput(setting, input);
    const refusals = new Map(this.state.refusals);
    if (isRefusal(value)) {
      refusals.set(guid, { text: String(input), reason: value.reason });
      return this.with({ refusals });
    }
    refusals.delete(guid);
    const edits = new Map([...this.state.edits, [guid, value], ...this.consequences(setting, value)]);
    return this.with({ refusals, edits });
  }

  discarded(): DeviceSettings {
    return this.with({ edits: new Map(), refusals: new Map() });
  }

  find(guid: string): MorvaDeviceSetting | undefined {
    return this.state.settings.find((setting) => setting.guid === guid);
  }

  valueOf(guid: string): SettingValue | undefined {
    const setting = this.find(guid);
    return setting && this.currentValue(setting);
  }

  get rows(): SettingRow[] {
    const { settings, refusals } = this.state;
    const reasons = switchedOffBy(settings, (setting) => this.currentValue(setting));
    const switched = switchedBy(settings);
    return settings.map((setting) => {
      const isLocked = this.isLocked(setting.guid);
      const switchedOff = reasons.get(setting.guid);
      return {
        setting,
        value: this.currentValue(setting),
        refused: refusals.get(setting.guid),
        isLocked,
        // How a camera's row arrived holds no longer once the user has chosen another option that it hangs on.
        isDisabled: isLocked || !!switchedOff || (!!setting.__disable && !switched.has(setting.guid)),
        hint: switchedOff && !isLocked ? describeDependency(setting, switchedOff) : '',
      };
    });
  }

  /** What has to be written. The program's own rows mean nothing to the device. */
  get changed(): MorvaDeviceSetting[] {
    return this.state.settings
      .filter(({ guid, isKvuOnlySetting }) => this.state.edits.has(guid) && !isKvuOnlySetting)
      .map((setting) => ({ ...setting, currValue: this.currentValue(setting) }));
  }

  /** Whether there is anything that the device doesn't have, refused entries included. */
  get isEdited(): boolean {
    return this.state.edits.size > 0 || this.hasRefusals;
  }

  get hasRefusals(): boolean {
    return this.state.refusals.size > 0;
  }

  private with(change: Partial<State>): DeviceSettings {
    const state = { ...this.state, ...change };
    const onDevice = new Map(state.settings.map(({ guid, currValue }) => [guid, currValue]));
    const isEditable = (guid: string) => onDevice.has(guid) && !state.managed.has(guid);
    return new DeviceSettings({
      ...state,
      edits: new Map(
        [...state.edits].filter(([guid, value]) => isEditable(guid) && onDevice.get(guid) !== value),
      ),
      refusals: new Map([...state.refusals].filter(([guid]) => isEditable(guid))),
    });
  }

  private currentValue({ guid, currValue }: MorvaDeviceSetting): SettingValue {
    return this.state.edits.get(guid) ?? currValue;
  }

  private isLocked(guid: string): boolean {
    return this.state.managed.has(guid);
  }

  /** Rows that change along with the one that the user has changed. */
  private consequences(setting: MorvaDeviceSetting, value: SettingValue): [string, SettingValue][] {
    if (setting.guid === magicGUIDkeys.SETTING_IDLE_SCREEN_TEXT)
      return [[magicGUIDkeys.SETTING_IDLE_SCREEN_ID, IDLE_SCREEN_TEXT]];
    if (setting.guid !== NETWORK_TYPE) return [];
    const isBack = value === setting.currValue;
    return dependentsOf(setting, value)
      .filter(({ GUID }) => networkSwitches.includes(GUID))
      .map(({ GUID, enableFlag }) => [GUID, isBack ? (this.find(GUID)?.currValue ?? 0) : enableFlag ? 1 : 0]);
  }
}
