import * as tables from '../events';

// The indexes of the camera methods are arguments, and the power-save blocker is no business of pages.
const { videoSettingsMethod: _indexes, PowerManagementEvents: _inside, ...pageTables } = tables;

/** The only names that a page may use. */
export const ALLOWED_CHANNELS: ReadonlySet<string> = new Set(
  Object.values(pageTables).flatMap((table) => Object.values<string>(table)),
);
