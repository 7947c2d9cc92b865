import { AppSettingsService } from '../../src/main/services/settings/app-settings.service';
import { type StorageService } from '../../src/main/services/settings/storage.service';

/** The program's settings over a store of the test, without tray and windows. */
export const appSettingsOver = (storage: StorageService): AppSettingsService =>
  new AppSettingsService(
    storage,
    { warn: () => undefined, clearOldLogs: async () => true },
    { setTrayMode: async () => undefined },
    { UpdateShowFeedback: () => undefined },
    { allowFeedback: true },
  );
