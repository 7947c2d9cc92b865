/*
 * Gives the page one function, `echo`, which asks the main process.
 */
import { contextBridge, ipcRenderer } from 'electron';

contextBridge.exposeInMainWorld(
  'echo',
  (value: unknown) => ipcRenderer.invoke('echo', value) as Promise<unknown>,
);
