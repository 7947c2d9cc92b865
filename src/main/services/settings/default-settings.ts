import {
  appSettingKeys as key,
  hiddenStorageSettingKeys,
  type MorvaAppSetting,
  rendererAccessibleStorageKeys,
} from '@shared/models';

const values = {
  [key.KEY_FIRMWARE_FROM_FILE]: false,
  [key.KEY_SYNC_TIME]: false,
  [key.KEY_SET_PRESENCE]: true,
  [key.KEY_PREFERRED_SOFTPHONE]: '',
  [key.KEY_PALLEX_TRAY]: true,
  [key.KEY_PALLEX_NOTIFICATIONS]: true,
  [key.KEY_ENABLE_FEEDBACK]: true,
  [key.KEY_NPS_DAYSBETWEEN_1st]: 30,
  [key.KEY_NPS_DAYSBETWEEN_2nd]: 7,
  [key.KEY_SEND_USERNAME_TO_ANALYTICS]: false,
  [key.KEY_MICROPHONE_POSITIONING_ALERTS]: false,
  [key.KEY_ANALYTICS_LOGGING_LEVEL]: 'Basic',
  [key.KEY_PEOPLE_COUNT_INTERVAL]: 300_000,
  [key.KEY_HEARTBEAT_FREQUENCY]: 14_400_000,
  [key.KEY_FIRMWARE_AUTOUPDATE]: false,
  [key.KEY_FIRMWARE_AUTOUPDATE_POSTPONE]: true,
  [key.KEY_FIRMWARE_AUTOUPDATE_INTERVAL]: '00-23',
  [key.KEY_FIRMWARE_AUTOUPDATE_OnlyOnPower]: true,
  [rendererAccessibleStorageKeys.KEY_SHOW_ROOM_BOUNDARY_INSTRUCTION]: true,
  [key.KEY_START_MORVA_PALLEX_AT_STARTUP]: true,
  [hiddenStorageSettingKeys.KEY_MANIFEST_COPIED_DEVICE_PIDS]: '[]',
};

/** The settings that have a default, and so always have a value. */
export type DefaultSettingKey = keyof typeof values;

/** In the order in which pages get them. */
export const defaultSettings: readonly MorvaAppSetting[] = Object.entries(values).map(([key, value]) => ({
  key,
  value,
  locked: false,
}));
