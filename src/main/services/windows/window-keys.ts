import { type WebContents } from 'electron';

/** The keys that work in every window, whatever its page shows. */
export function listenToKeys(page: WebContents, exit: () => void): void {
  page.on('before-input-event', (_event, { type, control, shift, key }) => {
    if (type !== 'keyDown' || !control) return;
    const letter = key.toLowerCase();
    if (shift && letter === 'i') page.openDevTools({ mode: 'detach' }); // only with the switch "enable-devtools"
    // Many Linux desktops show no tray icon, and with it no "Exit".
    if (!shift && letter === 'q' && process.platform === 'linux') exit();
  });
}
