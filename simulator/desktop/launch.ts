import { createRequire } from 'node:module';
import { app } from './electron/app';
import { provideElectron } from './module';
import { registerDesktop } from './part';
import { program } from './program';
import { listen } from './server/server';

/** Runs the program as Electron would: its main file first, then 'ready'. */
async function launch(): Promise<void> {
  provideElectron();
  registerDesktop();
  createRequire(program.main)(program.main);
  if (app.isQuitting) return; // another instance runs
  const address = await listen(Number(process.env.PORT) || 0);
  console.log(`Morva Pallex is running: ${address}`);
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => app.exit());
  app.start();
}

launch().catch((error: NodeJS.ErrnoException) => {
  const taken = error.code === 'EADDRINUSE';
  console.error(taken ? `Port ${process.env.PORT} is taken. Set PORT to another one, or to none.` : error);
  process.exit(1);
});
