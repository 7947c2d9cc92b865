import { join } from 'node:path';

export type Picture =
  'headset' | 'earbuds' | 'speakerphone' | 'dongle' | 'desk-base' | 'camera' | 'video-bar' | 'controller';

/** The folder is found from the bundle as from the source. */
export const picture = (name: Picture) => join(__dirname, '..', 'pictures', `${name}.png`);
