import type { CameraModel } from '../src/model';
import vidora20 from './vidora-20.json';
import vidora10 from './vidora-10.json';

/** Every camera that can be plugged in, by the name of its data file. */
export const models = {
  'vidora-20': vidora20,
  'vidora-10': vidora10,
} as unknown as Record<string, CameraModel>;

/** What is plugged in when nobody asks for something else. */
export const story = ['vidora-20'];
