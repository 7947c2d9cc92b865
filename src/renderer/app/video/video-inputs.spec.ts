/*
 * Checks which camera labels count as a given stream, with one list of labels for all the ways to
 * recognise it.
 */
import { enumStreamType } from '@shared/models';
import { type StreamNames, videoInputsOf } from './video-inputs';

const { Main, Content } = enumStreamType;
/**
 * The USB ids are cut off before lower-casing and only in lower case, so `(1A2B:3C4D)` stays and
 * doesn't match. `Camera` leaves the rest `era` and fails too.
 */
const labels = [
  'Cam',
  'cam #2',
  'Cam (1a2b:3c4d)',
  'Cam (1A2B:3C4D)',
  'Cam Content Camera',
  'Cam #3 content camera',
  'Cam+ (Panoramic)',
  'Camera',
];

it.each<[string, StreamNames, string[]]>([
  ['by the device name', { deviceName: 'Cam', streamType: Main }, ['Cam', 'cam #2', 'Cam (1a2b:3c4d)']],
  [
    'by the device name, the whiteboard',
    { deviceName: 'Cam', streamType: Content },
    ['Cam Content Camera', 'Cam #3 content camera'],
  ],
  [
    'by the name of the stream, as it stands',
    { deviceName: 'Cam', streamName: 'Cam+ (panoramic)', streamType: Main },
    ['Cam+ (Panoramic)'],
  ],
  [
    'by what a video bar shows',
    { deviceName: 'Bar', streamType: Main, isAndroidVideoBar: true },
    ['Cam+ (Panoramic)'],
  ],
])('finds a stream %s', (_how, names, expected) => {
  const inputs = labels.map((label) => ({ kind: 'videoinput' as const, label }));
  // Its label would match by the device name, so only its kind keeps it out.
  const microphone = { kind: 'audioinput' as const, label: 'Cam' };
  expect(videoInputsOf([microphone, ...inputs], names).map(({ label }) => label)).toEqual(expected);
});
