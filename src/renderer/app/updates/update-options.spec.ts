/*
 * Checks what a question about an update gives the user to choose from: region and language lists
 * for a device, the same for a firmware file, and the on/off switch. A helper builds the question
 * from the few device fields that matter to a test.
 */
import {
  type FirmwareUpdateOption,
  ShowFirmwareUpdateStep as Step,
  enumFirmwareOptionGUIDS as Option,
  enumFirmwareOptionType,
} from '@shared/models';
import { type DeviceUpdateRow } from './device-update-row';
import { type UpdateQuestion } from './update-flow';
import { microphoneSwitch, optionLists, withOption } from './update-options';

const english = { id: 1, value: 'English' };
const german = { id: 2, value: 'German' };
const regions = [
  { id: 7, name: 'Europe', languages: [english, german] },
  { id: 8, name: 'Moon', languages: [] },
];

/**
 * The two option arrays are filled in because `optionLists` searches them without a check; other
 * fields stay undefined behind the cast.
 */
const ask = (device: Partial<DeviceUpdateRow>, more: Partial<UpdateQuestion> = {}): UpdateQuestion => ({
  step: Step.ConfirmAndOptionsUpdate,
  device: { updateOptions: [], requiredUpdateOptions: [], ...device } as unknown as DeviceUpdateRow,
  ...more,
});

it('offers regions and languages, and shows what is prescribed without letting it be changed', () => {
  const question = ask({
    canModUpdateOptions: true,
    languages: [english, german],
    regionGroups: regions,
    isLanguagesOndrixManaged: true,
    requiredUpdateOptions: [{ id: Option.LANG, value: '2' }],
    updateOptions: [{ guid: Option.LANG, name: '', value: 1 }], // chosen before that was prescribed
  });
  const [region, language] = optionLists(question);
  expect(region.options.map(({ label }) => label)).toEqual(['Europe (English, German)', 'Moon']);
  // No flag was given for regions, so the default `false` applies, and no region is among the
  // options.
  expect([region.isManaged, region.chosen]).toEqual([false, undefined]);
  // The prescribed '2' is text and the id 2 a number; they match because both are compared as
  // text.
  expect([language.isManaged, language.chosen?.label]).toEqual([true, 'German']);
});

it('asks about a file only when it leaves a choice', () => {
  const file = (languages: (typeof english)[]) => ({
    path: '/a.zip',
    isBeingRead: false,
    info: { deviceName: 'Altus', releases: [{ version: '1', releaseDate: '', languages, regionGroups: [] }] },
  });
  const lists = (languages: (typeof english)[]) =>
    optionLists(ask({}, { step: Step.UpdateFromFile, file: file(languages) }));
  // One language and no region leave nothing to decide. With two languages the region list is
  // still empty and is dropped, so one list remains.
  expect(lists([english])).toEqual([]);
  expect(lists([english, german])).toHaveLength(1);
});

it('keeps showing the same switch when it is turned', () => {
  const toggle = (guid: Option): FirmwareUpdateOption => ({
    guid,
    name: guid,
    value: true,
    firmwareOptionType: enumFirmwareOptionType.TOGGLE,
  });
  const options = [toggle(Option.MICROPHONE), toggle(Option.TUNE)];
  // Must keep its place at the front: moved to the end, it would leave TUNE as the first toggle to
  // be found.
  const turned = { ...options[0], value: false };
  expect(microphoneSwitch(ask({ updateOptions: withOption(options, turned) }))).toEqual(turned);
});
