import { systemPreferences } from 'electron';

/** macOS gives a program no camera before its user has agreed. Whether they did, the page hears from the browser. */
export async function askForCamera(): Promise<void> {
  if (process.platform === 'darwin') await systemPreferences.askForMediaAccess('camera');
}
