import { join } from 'node:path';
import { programFolder } from './program-folder';

export const PRELOAD_SCRIPT = join(programFolder, 'preload/preload.cjs');
export const START_PAGE = join(programFolder, 'renderer/browser/index.html');

/** A picture that the service process itself shows: in the tray, in notices, on the taskbar. */
export const iconFile = (name: string): string => join(programFolder, 'main/assets/icons', name);
