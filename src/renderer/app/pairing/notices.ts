/*
 * Builds the messages of the pairing pages as plain question objects; nothing is shown until a
 * caller hands one to the service that asks questions. None of them yields a value.
 */
import { type SerializedDevice } from '@shared/models';
import { unsupportedTexts } from '../devices/device-texts';
import { type Question, notice } from '../controls/dialogs/questions.service';

/** How a pairing went, for users who have to know before they go on. */
export const pairingCompleted = (byCable: boolean): Question<void> => ({
  ...notice('Pairing completed', ...(byCable ? ['You may now disconnect the cable.'] : [])),
  icon: 'success',
});

/**
 * Without a reason the text is the general sentence alone; a reason follows as a second entry.
 */
export const pairingFailed = (reason = ''): Question<void> => ({
  title: 'Pairing failed',
  icon: 'exclamation',
  text: [
    'Unfortunately, something went wrong while pairing the devices. Please try again.',
    ...(reason ? [reason] : []),
  ],
  answers: [{ text: 'Close', value: undefined, look: 'primary' }],
});

export function unsupportedDevice(headset: SerializedDevice, dongleName: string): Question<void> {
  const [title, advice] = unsupportedTexts(headset, dongleName);
  // The icon comes after the spread, so it wins over one that `notice` may set.
  return { ...notice(title, advice), icon: 'info' };
}
