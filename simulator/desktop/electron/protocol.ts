import type * as Electron from 'electron';
import { app, needsReady } from './app';

type Handler = (request: Request) => Response | Promise<Response>;

const handlers = new Map<string, Handler>();

export const protocol = {
  registerSchemesAsPrivileged() {
    if (app.isReady())
      throw new Error('protocol.registerSchemesAsPrivileged should be called before app is ready');
  },
  handle(scheme: string, handler: Handler) {
    needsReady('protocol');
    if (handlers.has(scheme)) throw new Error(`Failed to register protocol: ${scheme}`);
    handlers.set(scheme, handler);
  },
} satisfies Partial<Electron.Protocol>;

/** What the program answers on a scheme of its own; nothing on any other. */
export async function ask(url: string): Promise<Response | undefined> {
  return handlers.get(new URL(url).protocol.slice(0, -1))?.(new Request(url));
}
