/*
 * Runs a table of prescribed texts through `judge` and compares what would be written to the
 * device. Each case lays its changes over a numeric toggle that stands at 0. A verdict to keep the
 * setting becomes undefined whatever its reason, so a case tells that nothing is written, not why.
 */
import { enumSettingCtrlType, enumSettingDataType, type MorvaDeviceSetting } from '@shared/models';
import { expect, it } from 'vitest';

import { judge } from './prescribed-value';

const row = (changes: Partial<MorvaDeviceSetting>) =>
  ({
    cntrlType: enumSettingCtrlType.TOGGLE,
    settingDataType: enumSettingDataType.NUMBER,
    currValue: 0,
    ...changes,
  }) as MorvaDeviceSetting;

const text = { settingDataType: enumSettingDataType.STRING, cntrlType: enumSettingCtrlType.TEXTBOX };
/**
 * The keys are decimal and the prescribed texts hexadecimal: 409 becomes 1033, 407 becomes the
 * current 1031, and 40C becomes 1036, which has no key here.
 */
const languages = {
  settingDataType: enumSettingDataType.STRING,
  cntrlType: enumSettingCtrlType.DROPDOWN,
  currValue: '1031',
  listKeyValue: [
    { key: '1031', value: 'Deutsch' },
    { key: '1033', value: 'English' },
  ],
};
const rule = { minLength: 2, maxLength: 5, regExp: '^[a-z]+$', errorMessage: '' };

/**
 * Both alternatives match the same letter, so an engine that goes back would try up to 2^99 ways
 * through 99 letters before it missed the "!". Lengths of 0 set no limit.
 */
const endless = { minLength: 0, maxLength: 0, regExp: '^(\\w|\\w)*!$', errorMessage: '' };

it.each<[string, Partial<MorvaDeviceSetting>, string | number | undefined]>([
  ['0A', {}, 10], // hexadecimal
  ['409', languages, '1033'],
  ['40C', languages, undefined], // no such language
  ['407', languages, undefined], // is set already
  ['On', {}, undefined], // no number
  ['On', text, 'On'],
  ['abc', { ...text, validationRule: rule }, 'abc'],
  ['a', { ...text, validationRule: rule }, undefined],
  ['abcdef', { ...text, validationRule: rule }, undefined],
  ['ABC', { ...text, validationRule: rule }, undefined],
  ['a'.repeat(99), { ...text, validationRule: endless }, undefined],
  ['aa', { ...text, validationRule: { ...endless, regExp: '(' } }, 'aa'], // no pattern
])('makes of the prescribed %j for %j: %j', async (prescribed, setting, expected) => {
  const verdict = await judge(row(setting), prescribed);
  expect(verdict.outcome === 'write' ? verdict.value : undefined).toBe(expected);
});
