/*
 * Works out which settings switch others on or off through their chosen option, and words the
 * reason for the user. The functions are pure: chosen values come in through `valueOf` or a
 * parameter, so unsaved choices can count as well as stored ones.
 */
import { type MorvaDeviceSetting } from '@shared/models';
import { type SettingValue } from './setting-value';

type ValueOf = (setting: MorvaDeviceSetting) => SettingValue;

/** For each row that others switch off by their chosen option: those others. */
export function switchedOffBy(
  settings: readonly MorvaDeviceSetting[],
  valueOf: ValueOf,
): Map<string, MorvaDeviceSetting[]> {
  // If A and B both switch off X, X maps to [A, B], in the order of the settings. Rows that nobody
  // switches off have no entry.
  const reasons = new Map<string, MorvaDeviceSetting[]>();
  for (const setting of settings)
    for (const guid of switchesOff(setting, valueOf(setting)))
      reasons.set(guid, [...(reasons.get(guid) ?? []), setting]);
  return reasons;
}

/** The rows that any option of another one switches on or off. */
export const switchedBy = (settings: readonly MorvaDeviceSetting[]): Set<string> =>
  new Set(
    settings
      .filter(({ isDepedentsetting }) => isDepedentsetting)
      .flatMap(({ listKeyValue = [] }) => listKeyValue)
      .flatMap(({ dependents = [] }) => dependents)
      .map(({ GUID }) => GUID),
  );

export function describeDependency(
  { groupName }: MorvaDeviceSetting,
  reasons: readonly MorvaDeviceSetting[],
): string {
  const phrases = reasons.map((reason) =>
    reason.groupName && reason.groupName !== groupName
      ? `the ${reason.name} setting in the ${reason.groupName} tab`
      : `the ${reason.name} setting`,
  );
  // Expects at least one reason; an empty list would leave the sentence without its ending.
  return `This setting is disabled due to ${phrases.join(' or ')}.`;
}

/** What the chosen option says of other rows. */
export const dependentsOf = ({ listKeyValue = [] }: MorvaDeviceSetting, value: SettingValue) =>
  listKeyValue.filter(({ key }) => key === value).flatMap(({ dependents }) => dependents ?? []);

function switchesOff(setting: MorvaDeviceSetting, value: SettingValue): Set<string> {
  // Without this flag, dependents listed in the options have no effect.
  if (!setting.isDepedentsetting) return new Set();
  return new Set(
    dependentsOf(setting, value)
      .filter(({ enableFlag }) => !enableFlag)
      .map(({ GUID }) => GUID),
  );
}
