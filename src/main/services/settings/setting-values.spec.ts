/*
 * Pins down how `readPrescribed` turns a prescribed value into the kind its setting needs, or into
 * undefined if it is empty or senseless. Each row names a setting, what is prescribed and the
 * expected result.
 */
import { expect, it } from 'vitest';
import { readPrescribed } from './setting-values';

// 2 ** 31 is one more than the largest number allowed. '20 - 05' comes back with its spaces, since
// texts are checked but not rewritten.
it.each([
  // switches
  ['PallexShowTray', '0', false],
  ['PallexShowTray', 1, true],
  ['PallexShowTray', true, true],
  ['PallexShowTray', ' False ', false],
  ['PallexShowTray', '', undefined],
  ['PallexShowTray', 'off', undefined],
  ['PallexShowTray', null, undefined],
  // numbers
  ['PeopleCountInterval', '60000', 60_000],
  ['NPSDAYSBETWEEN_1st', '1', 1],
  ['NPSDAYSBETWEEN_1st', '', undefined],
  ['NPSDAYSBETWEEN_1st', 'soon', undefined],
  ['KvuAnalyticsHeartbeatFrequency', '-1', undefined],
  ['PeopleCountInterval', 2 ** 31, undefined],
  // texts
  ['FirmwareScheduleAllowedTime', '20 - 05', '20 - 05'],
  ['FirmwareScheduleAllowedTime', '8 pm to 5 am', undefined],
  ['FirmwareScheduleAllowedTime', '44-55', undefined],
  ['OndrixAnalyticsLevel', 'Full', 'Full'],
  ['OndrixAnalyticsLevel', 'Everything', undefined],
  ['SoftphonePreferred_mac', 'Parley', 'Parley'],
  ['SoftphonePreferred_mac', ' ', undefined],
])('reads what is prescribed for %s as %j: %j', (name, prescribed, value) => {
  expect(readPrescribed(name, prescribed)).toBe(value);
});
