import { realpathSync } from 'node:fs';
import { join } from 'node:path';

export type Picture =
  'headset' | 'earbuds' | 'speakerphone' | 'dongle' | 'desk-base' | 'camera' | 'video-bar' | 'controller';

/** Found from the source as from the bundle of any simulated module, which may be loaded through a link. */
const folder = join(realpathSync.native(__dirname), '../../devices/pictures');

export const picture = (name: Picture) => join(folder, `${name}.png`);
