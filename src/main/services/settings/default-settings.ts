import {
  appSettingKeys as key,
  hiddenStorageSettingKeys,
  type MorvaAppSetting,
  type PageSettingKey,
  rendererAccessibleStorageKeys,
} from '@shared/models';

type Value = MorvaAppSetting['value'];

interface PageSetting {
  /** Until somebody chooses or prescribes another. */
  readonly value: Value;
  /** What becomes of its value when it is no longer prescribed. Some go back even if they were never locked. */
  readonly released: 'stays' | 'goes back' | 'always goes back';
}

/** What pages get, in this order, and what they may change unless it is locked. */
export const pageSettings: Readonly<Record<PageSettingKey, PageSetting>> = {
  [key.KEY_SYNC_TIME]: { value: false, released: 'goes back' },
  [key.KEY_SET_PRESENCE]: { value: true, released: 'stays' },
  [key.KEY_PREFERRED_SOFTPHONE]: { value: '', released: 'stays' },
  [key.KEY_FIRMWARE_FROM_FILE]: { value: false, released: 'goes back' },
  [key.KEY_PALLEX_TRAY]: { value: true, released: 'goes back' },
  [key.KEY_PALLEX_NOTIFICATIONS]: { value: true, released: 'stays' },
  [key.KEY_ENABLE_FEEDBACK]: { value: true, released: 'always goes back' },
  [key.KEY_NPS_DAYSBETWEEN_1st]: { value: 30, released: 'goes back' },
  [key.KEY_NPS_DAYSBETWEEN_2nd]: { value: 7, released: 'goes back' },
  [key.KEY_SEND_USERNAME_TO_ANALYTICS]: { value: false, released: 'always goes back' },
  [key.KEY_MICROPHONE_POSITIONING_ALERTS]: { value: false, released: 'stays' },
  [key.KEY_ANALYTICS_LOGGING_LEVEL]: { value: 'Basic', released: 'always goes back' },
  [key.KEY_PEOPLE_COUNT_INTERVAL]: { value: 300_000, released: 'goes back' },
  [key.KEY_HEARTBEAT_FREQUENCY]: { value: 14_400_000, released: 'goes back' },
  [key.KEY_FIRMWARE_AUTOUPDATE]: { value: false, released: 'goes back' },
  [key.KEY_FIRMWARE_AUTOUPDATE_POSTPONE]: { value: true, released: 'goes back' },
  [key.KEY_FIRMWARE_AUTOUPDATE_INTERVAL]: { value: '00-23', released: 'goes back' },
  [key.KEY_FIRMWARE_AUTOUPDATE_OnlyOnPower]: { value: true, released: 'goes back' },
  [key.KEY_START_MORVA_PALLEX_AT_STARTUP]: { value: true, released: 'stays' },
};

/** Nobody prescribes these. */
const others: Readonly<Record<rendererAccessibleStorageKeys | hiddenStorageSettingKeys, Value>> = {
  [rendererAccessibleStorageKeys.KEY_SHOW_ROOM_BOUNDARY_INSTRUCTION]: true,
  [hiddenStorageSettingKeys.KEY_MANIFEST_COPIED_DEVICE_PIDS]: '[]',
};

/** The settings that have a default, and so always have a value. */
export type DefaultSettingKey = keyof typeof pageSettings | keyof typeof others;

export const defaultSettings: readonly MorvaAppSetting[] = [
  ...Object.entries(pageSettings).map(([key, { value }]) => ({ key, value, locked: false })),
  ...Object.entries(others).map(([key, value]) => ({ key, value, locked: false })),
];
