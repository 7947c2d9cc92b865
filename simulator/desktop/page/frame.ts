/*
 * Prepares a window's frame before the page's own scripts matter: it opens the channel to the
 * service, offers the preload script its `require`, and replaces or watches browser features that
 * differ in Electron. What happens in the page, such as loading, titles and keys, goes out through
 * the same `IpcRenderer` that the preload script uses.
 */
import type * as Electron from 'electron';
import { barHeight } from '../scene';
import { ContextBridge } from './context-bridge';
import { provideCameras } from './media-devices';
import { reportPresses } from './drag-region';
import { keepFocus } from './focus';
import { IpcRenderer } from './ipc-renderer';
import { guardNavigation } from './navigation';
import { pathForFile } from './picked-files';
import { showPictures } from './pictures';

/**
 * The preload script wrapped in a function, as CommonJS does, with a `process` of its own.
 */
type Preload = (
  require: (name: string) => unknown,
  exports: object,
  module: { exports: object },
  process: object,
) => void;

/** Makes the frame what a page finds in Electron: its preload script runs first and alone sees the shell. */
export function startFrame(page: number): void {
  const ipcRenderer = new IpcRenderer(page);
  const electron = {
    ipcRenderer,
    contextBridge: new ContextBridge(),
    webUtils: { getPathForFile: pathForFile } satisfies Electron.WebUtils,
  };
  const require = (name: string) => {
    if (name === 'electron' || name === 'electron/renderer') return electron;
    throw new Error(`module not found: ${name}`);
  };
  const shell = window as unknown as { startPreload?: (preload: Preload) => void };
  shell.startPreload = (preload) => {
    // Removed before the preload script runs, so it can be started once and the page doesn't find
    // it afterwards.
    delete shell.startPreload;
    const module = { exports: {} };
    preload(require, module.exports, module, { contextIsolated: true, type: 'renderer' });
  };
  const frame = window.frameElement as HTMLIFrameElement;
  provideCameras();
  showPictures(page);
  reportPresses(frame);
  keepFocus();
  // A getter, because the browser window can be resized while the page is open.
  Object.defineProperty(screen, 'availHeight', { get: () => parent.innerHeight - barHeight });
  guardNavigation(frame, (event, url) => ipcRenderer.report(event, url));
  document.addEventListener('DOMContentLoaded', () => {
    ipcRenderer.report('dom-ready');
    reportTitle(ipcRenderer);
  });
  window.addEventListener('load', () => ipcRenderer.report('did-finish-load'));
  // Capturing on the window reports a key even if an element of the page stops it. Keys that the
  // service sends in are dispatched as `keydown` too, and so pass here as well.
  window.addEventListener(
    'keydown',
    (event) => ipcRenderer.report('key', JSON.stringify(inputOf(event))),
    true,
  );
}

const inputOf = ({ key, ctrlKey: control, shiftKey: shift }: KeyboardEvent): Partial<Electron.Input> => ({
  type: 'keyDown',
  key,
  control,
  shift,
});

function reportTitle(ipcRenderer: IpcRenderer): void {
  const tell = () => ipcRenderer.report('title', document.title);
  const element = document.querySelector('title');
  // Setting `document.title` replaces the text inside the element, hence `childList` and
  // `subtree`.
  if (element)
    new MutationObserver(tell).observe(element, { childList: true, characterData: true, subtree: true });
  // The observer tells of later changes, not of the title already there.
  tell();
}
