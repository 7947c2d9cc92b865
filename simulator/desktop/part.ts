import { registerPart } from '../controls';
import { BrowserWindow } from './electron/browser-window';
import { screen } from './electron/screen';
import type { Box } from './scene';
import { scene } from './server/desktop-line';

const onWindow =
  <Args extends unknown[]>(act: (window: BrowserWindow, ...args: Args) => unknown) =>
  (id: number, ...args: Args): void => {
    const window = BrowserWindow.fromId(id);
    if (window) act(window, ...args);
  };

/** What a person in front of the desktop, or a test, can do. */
export const registerDesktop = (): void =>
  registerPart({
    name: 'desktop',
    commands: {
      scene,
      resize: (width: number, height: number) => screen.resize(width, height),
      focusWindow: onWindow((window) => window.focus()),
      blurWindows: () => BrowserWindow.getFocusedWindow()?.blur(),
      closeWindow: onWindow((window) => window.close()),
      minimizeWindow: onWindow((window) => window.minimize()),
      maximizeWindow: onWindow((window) => (window.isMaximized() ? window.unmaximize() : window.maximize())),
      placeWindow: onWindow((window, bounds: Partial<Box>) => window.setBounds(bounds)),
    },
  });
