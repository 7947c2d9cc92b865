import {
  enumSettingCtrlType,
  enumSettingDataType,
  type MorvaDeviceSetting,
  type SettingValidationRule,
} from '@shared/models';

/** What becomes of a prescribed value for a setting of a device. */
type Verdict =
  | { outcome: 'write'; value: string | number }
  | { outcome: 'keep'; reason: 'skipped setting' | `value ${string}` };

export async function judge(row: MorvaDeviceSetting, text: string): Promise<Verdict> {
  if (!(await obeys(text, row.validationRule))) return keep('value validation failed');
  const value = convert(row, text);
  if (Number.isNaN(value)) return keep('value is not a number');
  if (value === row.currValue) return keep('skipped setting');
  const options = row.listKeyValue;
  if (options?.length && !options.some(({ key }) => String(key) === String(value))) {
    return keep('value did not match key in listKeyValue');
  }
  return { outcome: 'write', value };
}

const keep = (reason: Extract<Verdict, { outcome: 'keep' }>['reason']): Verdict => ({
  outcome: 'keep',
  reason,
});

async function obeys(text: string, rule: SettingValidationRule | null | undefined): Promise<boolean> {
  if (!rule) return true;
  const { minLength, maxLength, regExp } = rule;
  if (minLength && text.length < minLength) return false;
  if (maxLength && text.length > maxLength) return false;
  return !regExp || matches(regExp, text);
}

/** By an engine that never goes back: a device could stop the program with a pattern for the one of the platform. */
async function matches(pattern: string, text: string): Promise<boolean> {
  const { RE2JS } = await import('re2js');
  try {
    return RE2JS.compile(RE2JS.translateRegExp(pattern)).matcher(text).find();
  } catch {
    return true; // what isn't understood forbids nothing: the device has the last word anyway
  }
}

/** Numbers are prescribed in hexadecimal. Lists of languages are keyed by the decimal text of such a number. */
function convert({ settingDataType, cntrlType }: MorvaDeviceSetting, text: string): string | number {
  if (cntrlType === enumSettingCtrlType.PWDTEXTBOX) return text;
  const number = parseInt(text, 16);
  if (settingDataType !== enumSettingDataType.STRING) return number;
  if (cntrlType !== enumSettingCtrlType.DROPDOWN) return text;
  return Number.isNaN(number) ? number : String(number);
}
