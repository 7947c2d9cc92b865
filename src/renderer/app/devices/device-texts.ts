import { type SerializedDevice } from '@shared/models';

/** A headset that works with a newer adapter without being supported by it. */
export const unsupportedTexts = (
  { deviceName }: SerializedDevice,
  dongleName: string | undefined,
): [title: string, advice: string] => [
  `The ${deviceName} is not officially supported with the ${dongleName} Bluetooth adapter.`,
  `If you experience connection instability or call control issues, it is recommended to pair the ${deviceName} with an earlier model of the Morva Bluetooth adapter.`,
];

export const restarting = 'The device is restarting. This may take up to a minute.';

/** While the camera composes its picture itself. */
export const noCameraController =
  'To use the Camera Controller, you must disable Scenara in Settings > Camera.';
