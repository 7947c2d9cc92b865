/*
 * Holds the wording and the answers of the dialogs around a device's settings: resetting,
 * restarting, saving and leaving. Questions with fixed wording are constants; those that depend on
 * the device or on what was saved are functions that build a new object on each call. Where the
 * user decides, the answer is a boolean and only `true` means to go on.
 */
import { type SerializedDevice } from '@shared/models';
import { displayName } from '../device-name';
import { type Question, notice } from '../../controls/dialogs/questions.service';

/**
 * Only the label of the agreeing button varies: `yesOrNo('Reset')` gives Cancel for `false` and
 * Reset for `true`.
 */
const yesOrNo = (yes: string): Question<boolean>['answers'] => [
  { text: 'Cancel', value: false },
  { text: yes, value: true, look: 'primary' },
];

/** What went wrong can only be closed, not agreed to. */
const failure = (title: string, ...text: string[]): Question<void> => ({
  title,
  text,
  answers: [{ text: 'Close', value: undefined, look: 'primary' }],
});

export const deviceStreams = notice(
  'Device is currently streaming',
  'Resetting to default settings will not be possible when the device is streaming.',
  'Make sure to close all streams and then try again.',
);

export const automaticallySaved = notice('Automatically saved', 'The setting was automatically saved.');

export const fileNotApplied = failure(
  'The Selected File Was Not Applied',
  'The selected file could not be uploaded to the device!',
  '(Device does not support that file)',
);

/**
 * Without answers there is no button to end it, hence `never`: the code that asks has to take it
 * away when the restart is over.
 */
export const rebooting: Question<never> = {
  title: 'Rebooting',
  text: ['Wait...', 'This may take up to a minute.'],
  answers: [],
};

/** Some devices don't find back to the computer by themselves. */
export const rebootingByHand: Question<never> = {
  ...rebooting,
  text: [...rebooting.text!, 'If your device does not come back, disconnect and reconnect the USB cable.'],
};

/**
 * The icon comes after the spread, so it wins over one that `notice` may set.
 */
export const notBack = (device: SerializedDevice): Question<void> => ({
  ...notice(
    `${displayName(device)} has not come back`,
    'Disconnect it and connect it again. If it is a wireless device, switch it off and on.',
  ),
  icon: 'exclamation',
});

export const resetSettings: Question<boolean> = {
  title: 'Reset settings',
  text: [
    'Resetting to default settings will reset all modified device settings and require a reboot.',
    'Do you wish to reset settings?',
  ],
  answers: yesOrNo('Reset'),
};

export const rebootRequired = ({ isZorDevice }: SerializedDevice): Question<boolean> => ({
  title: 'Reboot required',
  text: [
    'To apply the changes, the device requires a reboot. This may take up to a minute.',
    isZorDevice
      ? 'If you are currently in a call, those settings will not be saved.'
      : 'If you are currently streaming video, this will stop the stream.',
  ],
  answers: yesOrNo('Save'),
});

export const noFactoryReset = failure('Something went wrong.', 'Device does not support factory reset');

/** It may still be busy with what it was told before. */
export const noAnswer = failure(
  'Something went wrong.',
  'The device did not answer, so your changes may not have been applied.',
  'Try again in a minute.',
);

/**
 * The camera controller is named only for devices with video; for others the list has two entries.
 */
export const somethingWentWrong = ({ isVideoSupported }: SerializedDevice): Question<void> => ({
  ...failure(
    'Something went wrong.',
    'Not all of your changes could be applied.',
    'Possible reasons could be',
  ),
  list: [
    'The device was in a call.',
    'The setting you tried to change is write protected.',
    ...(isVideoSupported ? ['The camera controller window is open and needs to be closed.'] : []),
  ],
});

/** Some dialogs of the settings view write at once; what they wrote stays. */
export function leaveSettings(hasEdits: boolean, savedByDialogs: readonly string[]): Question<boolean> {
  const hasSaved = savedByDialogs.length > 0;
  // Nothing saved gives the first title, even without edits, so the caller has to ask only when
  // there is something to lose. One saved name gives the second title with edits left and the
  // third without.
  const title = !hasSaved
    ? 'Your changes will not be saved'
    : hasEdits
      ? 'Some of your changes have already been saved'
      : 'Your changes have already been saved';
  // Spreading `false` adds nothing, so `text`, `list` and `more` are absent, not empty, where they
  // don't apply.
  return {
    title,
    ...(hasSaved && { text: ['Affected settings:'], list: savedByDialogs }),
    ...(hasSaved && hasEdits && { more: 'Your other changes will not be saved.' }),
    answers: yesOrNo('OK'),
  };
}
