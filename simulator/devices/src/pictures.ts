import { join } from 'node:path';

export type Picture =
  'headset' | 'earbuds' | 'speakerphone' | 'dongle' | 'desk-base' | 'camera' | 'video-bar' | 'controller';

/** The folder is found from the source as from the bundle of any simulated module. */
export const picture = (name: Picture) => join(__dirname, '../../devices/pictures', `${name}.png`);
