import { createRequire } from 'node:module';
import { provideSurroundings } from '../surroundings';
import { app } from './electron/app';
import { watchChildren } from './electron/children';
import { provideElectron } from './module';
import { registerDesktop } from './part';
import { program } from './program';
import { listen } from './server/server';

/** Runs the program as Electron would: its main file first, then 'ready'. */
async function launch(): Promise<void> {
  provideElectron();
  watchChildren();
  registerDesktop();
  process.env.MORVA_PALLEX_OPEN_WINDOW ??= 'true'; // else there is no window at the start on a Mac
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => app.endSession());
  const startCloud = await provideSurroundings();
  createRequire(program.main)(program.main);
  if (app.isEnding) return; // another instance runs
  app.address = await listen(Number(process.env.PORT) || 0);
  console.log(`${app.name} is running: ${app.address}`);
  await startCloud?.(); // goes on while the browser opens the desktop
  surviveErrors();
  app.start();
}

/** In Electron an error that nobody caught ends no program. */
function surviveErrors(): void {
  for (const event of ['uncaughtException', 'unhandledRejection'] as const) {
    process.on(event, (error: unknown) => {
      if (process.listenerCount(event) === 1) console.error(error); // else the program looks after it
    });
  }
}

/** What a person can do something about, in plain words. */
function explain({ code, path }: NodeJS.ErrnoException): string | undefined {
  if (code === 'EADDRINUSE') return `Port ${process.env.PORT} is taken. Choose another one with PORT.`;
  if (code === 'EACCES' && path)
    return `You may not write to ${path}. Has another user, such as root, started the program before? Give the folder back to yourself, or choose another one with XDG_CONFIG_HOME.`;
  return undefined;
}

launch().catch((error: NodeJS.ErrnoException) => {
  console.error(explain(error) ?? error);
  process.exit(1);
});
