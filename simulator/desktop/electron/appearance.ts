/*
 * Answers what the program asks about the theme and media permissions with simple values, without
 * asking the real system.
 */
import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';

class NativeTheme
  extends EventEmitter
  implements Pick<Electron.NativeTheme, 'shouldUseDarkColors' | 'shouldUseHighContrastColors' | 'themeSource'>
{
  readonly shouldUseHighContrastColors = false;
  themeSource: Electron.NativeTheme['themeSource'] = 'system';

  /**
   * Only 'dark' gives true. The initial 'system' gives false, so the simulated system counts as
   * light.
   */
  get shouldUseDarkColors(): boolean {
    return this.themeSource === 'dark';
  }
}

export const nativeTheme = new NativeTheme();

/** The browser asks the user for camera and microphone. */
export const systemPreferences = Object.assign(new EventEmitter(), {
  askForMediaAccess: async () => true,
  getMediaAccessStatus: () => 'granted',
} satisfies Partial<Electron.SystemPreferences>);
