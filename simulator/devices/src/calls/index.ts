import { awaitedCalls } from './awaited';
import { batteryCalls } from './battery';
import { firmwareCalls } from './firmware';
import { settingsCalls } from './settings';

/** What the program can ask of a device: a row for each call, in files by subject. */
export const calls = { ...awaitedCalls, ...batteryCalls, ...firmwareCalls, ...settingsCalls };
