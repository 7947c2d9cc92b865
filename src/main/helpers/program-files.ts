import { join } from 'node:path';

/** The built program: `main`, `preload` and `renderer` lie below it. */
export const programFolder = join(__dirname, '..');

export const PRELOAD_SCRIPT = join(programFolder, 'preload/preload.cjs');
export const pagesFolder = join(programFolder, process.env.PAGES_FOLDER ?? 'renderer');

/** What the service process itself shows: in the tray, in notices, on the taskbar. */
export const assetFile = (path: string): string => join(programFolder, 'main/assets', path);
