import type * as Electron from 'electron';

export const systemPreferences = {
  askForMediaAccess: async () => true, // the browser asks the user
} satisfies Partial<Electron.SystemPreferences>;
