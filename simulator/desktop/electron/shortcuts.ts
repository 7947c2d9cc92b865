/*
 * Keeps global shortcuts in a map from accelerator to callback, so that pressShortcut() can run
 * one without a real key press.
 */
import type * as Electron from 'electron';
import { changed } from '../../controls';
import { needsReady } from './app';

const shortcuts = new Map<string, () => void>();

export const globalShortcut = {
  register(accelerator, callback) {
    needsReady('globalShortcut');
    // The first callback stays in force until it is unregistered; a second registration gets
    // false.
    if (shortcuts.has(accelerator)) return false;
    shortcuts.set(accelerator, callback);
    changed();
    return true;
  },
  isRegistered: (accelerator) => shortcuts.has(accelerator),
  unregister: (accelerator) => void shortcuts.delete(accelerator),
  unregisterAll: () => shortcuts.clear(),
} satisfies Partial<Electron.GlobalShortcut>;

export const shortcutNames = (): string[] => [...shortcuts.keys()];
export const pressShortcut = (accelerator: string): void => shortcuts.get(accelerator)?.();
