import { enumStreamType } from '@shared/models';

/** By what a camera's stream is recognised among the cameras of the computer. */
export interface StreamNames {
  readonly streamType: enumStreamType;
  readonly deviceName: string;
  /** Not every camera can tell it. */
  readonly streamName?: string;
  readonly isAndroidVideoBar?: boolean;
}

/** Video bars name their main picture after what it shows. */
const videoBarStreams = ['Panoramic', 'PeopleFeed'];

/** The vendor and product that the system writes behind a camera's name. */
const usbIds = /\s\([0-9a-f]{4}:[0-9a-f]{4}\)/g;
/** Further cameras of the same name are numbered. */
const number = /^(\s#\d+)?/;

export function videoInputsOf<Input extends Pick<MediaDeviceInfo, 'kind' | 'label'>>(
  inputs: readonly Input[],
  names: StreamNames,
): Input[] {
  return inputs.filter(({ kind, label }) => kind === 'videoinput' && isLabelOf(label, names));
}

function isLabelOf(label: string, names: StreamNames): boolean {
  const { deviceName, isAndroidVideoBar, streamName, streamType } = names;
  if (isAndroidVideoBar && videoBarStreams.some((name) => label.includes(name))) return true;
  const seen = label.replace(usbIds, '').toLowerCase();
  if (streamName) return seen === streamName.toLowerCase();
  const wanted = deviceName.toLowerCase();
  if (!seen.startsWith(wanted)) return false;
  const rest = seen.slice(wanted.length).replace(number, '');
  return rest === (streamType === enumStreamType.Content ? ' content camera' : '');
}
