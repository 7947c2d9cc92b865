import { type MorvaDeviceSetting, enumSettingDataType, magicGUIDkeys } from '@shared/models';
import { RE2JS } from 're2js';

export type SettingValue = MorvaDeviceSetting['currValue'];

/** What the user entered was refused for this reason. */
export interface Refusal {
  reason: string;
}

const utf8 = new TextEncoder();

/** The value as the device takes it, or why it would not take it. */
export function readInput(setting: MorvaDeviceSetting, input: SettingValue): SettingValue | Refusal {
  const reason = typeof input === 'string' ? reasonAgainst(setting, input) : undefined;
  return reason === undefined ? stored(setting, input) : { reason };
}

export const isRefusal = (value: SettingValue | Refusal): value is Refusal => typeof value === 'object';

function reasonAgainst(
  { isValidationSupport, validationRule: rule, settingDataType }: MorvaDeviceSetting,
  text: string,
): string | undefined {
  if (settingDataType === enumSettingDataType.NUMBER && Number.isNaN(Number.parseInt(text)))
    return 'Must be a number';
  if (!isValidationSupport || !rule) return undefined;
  // Devices count bytes; a user who reads of characters understands just as well.
  if (rule.minLength && text.trim().length < rule.minLength) return 'Must contain at least one character';
  if (rule.maxLength && utf8.encode(text).length > rule.maxLength)
    return `Cannot contain more than ${rule.maxLength} characters`;
  return matches(rule.regExp, text) ? undefined : rule.errorMessage;
}

/**
 * By an engine that never goes back: a device could stop the page with a pattern for the browser's own. What isn't
 * understood forbids nothing; the device has the last word anyway.
 */
function matches(pattern: string, text: string): boolean {
  try {
    return RE2JS.compile(RE2JS.translateRegExp(pattern)).matcher(text).find();
  } catch {
    return true;
  }
}

function stored({ guid, settingDataType }: MorvaDeviceSetting, input: SettingValue): SettingValue {
  if (settingDataType === enumSettingDataType.NUMBER) return Number.parseInt(String(input));
  // Blanks place the text on the screen of the base.
  if (guid === magicGUIDkeys.SETTING_IDLE_SCREEN_TEXT) return input;
  return settingDataType === enumSettingDataType.STRING ? String(input).trim() : input;
}
