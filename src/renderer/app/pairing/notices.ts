import { type SerializedDevice } from '@shared/models';
import { type Question, notice } from '../controls/dialogs/questions.service';

/** How a pairing went, for users who have to know before they go on. */
export const pairingCompleted = (byCable: boolean): Question<void> => ({
  ...notice('Pairing completed', ...(byCable ? ['You may now disconnect the cable.'] : [])),
  icon: 'success',
});

export const pairingFailed = (reason = ''): Question<void> => ({
  title: 'Pairing failed',
  icon: 'exclamation',
  text: [
    'Unfortunately, something went wrong while pairing the devices. Please try again.',
    ...(reason ? [reason] : []),
  ],
  answers: [{ text: 'Close', value: undefined, look: 'primary' }],
});

export const unsupportedTexts = ({ deviceName }: SerializedDevice, dongleName: string): [string, string] => [
  `The ${deviceName} is not officially supported with the ${dongleName} Bluetooth adapter.`,
  `If you experience connection instability or call control issues, it is recommended to pair the ${deviceName} with an earlier model of the Morva Bluetooth adapter.`,
];

export function unsupportedDevice(headset: SerializedDevice, dongleName: string): Question<void> {
  const [title, advice] = unsupportedTexts(headset, dongleName);
  return { ...notice(title, advice), icon: 'info' };
}
