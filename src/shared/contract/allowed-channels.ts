import * as tables from '../events';

const {
  videoSettingsMethod: _indexes, // of the camera methods: arguments
  PowerManagementEvents: _inside,
  BridgeReports: _ofTheBridge,
  ...pageTables
} = tables;

/** The only names that a page may use. */
export const ALLOWED_CHANNELS: ReadonlySet<string> = new Set(
  Object.values(pageTables).flatMap((table) => Object.values<string>(table)),
);
