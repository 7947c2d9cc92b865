import { ContextBridge } from './context-bridge';
import { reportPresses } from './drag-region';
import { IpcRenderer } from './ipc-renderer';

type Preload = (
  require: (name: string) => unknown,
  exports: object,
  module: { exports: object },
  process: object,
) => void;

/** Makes the frame what a page finds in Electron: its preload script runs first and alone sees the shell. */
export function startFrame(page: number): void {
  const ipcRenderer = new IpcRenderer(page);
  const electron = { ipcRenderer, contextBridge: new ContextBridge() };
  const require = (name: string) => {
    if (name === 'electron' || name === 'electron/renderer') return electron;
    throw new Error(`module not found: ${name}`);
  };
  const shell = window as unknown as { startPreload?: (preload: Preload) => void };
  shell.startPreload = (preload) => {
    delete shell.startPreload;
    const module = { exports: {} };
    preload(require, module.exports, module, { contextIsolated: true, type: 'renderer' });
  };
  if (window.frameElement) reportPresses(window.frameElement);
  document.addEventListener('DOMContentLoaded', () => ipcRenderer.report('dom-ready'));
  window.addEventListener('load', () => ipcRenderer.report('did-finish-load'));
}
