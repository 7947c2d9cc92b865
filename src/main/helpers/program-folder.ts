import { join } from 'node:path';

/** The built program: `main`, `preload` and `renderer` lie below it. */
export const programFolder = join(__dirname, '..');
