import { appSettingKeys as key, enumAnalyticsLoggingLevel, type MorvaAppSetting } from '@shared/models';
import { hasAnyHour } from './allowed-hours';
import { defaultSettings } from './default-settings';

type Value = MorvaAppSetting['value'];

const defaults = new Map(defaultSettings.map((setting) => [setting.key, setting.value]));

/** Numbers are days and milliseconds; a timer can hold no more of these. */
const LARGEST_NUMBER = 2 ** 31 - 1;

/** Texts that say something only in certain words. */
const isUnderstood: Partial<Record<string, (text: string) => boolean>> = {
  [key.KEY_ANALYTICS_LOGGING_LEVEL]: (level) =>
    Object.values<string>(enumAnalyticsLoggingLevel).includes(level),
  [key.KEY_FIRMWARE_AUTOUPDATE_INTERVAL]: hasAnyHour,
};

/** Whether a setting that has a default can have this value: it is of the same kind, and means something. */
export function canHold(name: string, value: unknown): value is Value {
  if (typeof value !== typeof defaults.get(name)) return false;
  if (typeof value === 'number') return value >= 0 && value <= LARGEST_NUMBER;
  return typeof value !== 'string' || (isUnderstood[name]?.(value) ?? true);
}

const switches = new Map([
  ['0', false],
  ['false', false],
  ['1', true],
  ['true', true],
]);

/** What is prescribed for a setting, as the kind of value that its default is. Nothing if it is empty or senseless. */
export function readPrescribed(name: string, prescribed: unknown): Value | undefined {
  if (!['string', 'number', 'boolean'].includes(typeof prescribed)) return undefined;
  const text = String(prescribed);
  if (text.trim() === '') return undefined;
  const standard = defaults.get(name);
  if (standard === undefined) return text; // an address, or a call program of one system
  const value = asKindOf(standard, text);
  return canHold(name, value) ? value : undefined;
}

function asKindOf(standard: Value, text: string): Value | undefined {
  if (typeof standard === 'boolean') return switches.get(text.trim().toLowerCase());
  return typeof standard === 'number' ? Number(text) : text;
}
