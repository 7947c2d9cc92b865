import { _electron, type ElectronApplication, type Page, test as base } from '@playwright/test';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { electronPath, electronSwitches, hasElectron, openScreen } from '../../scripts/find-electron.cjs';

export { expect } from '@playwright/test';

/** How the program is started. The camera that Chromium makes up is called "fake_device_0". */
export const command = (folder = '.'): [path: string, args: string[]] => [
  electronPath(),
  [...electronSwitches, '--use-fake-device-for-media-stream', folder],
];

export interface ElectronProgram {
  readonly app: ElectronApplication;
  readonly main: Page;
  readonly home: string;
  /** Errors on the consoles of the pages. */
  readonly complaints: string[];
  /** As on the simulated desktop: `simulate('devices', 'detach', id)`. */
  simulate(part: string, command: string, ...args: unknown[]): Promise<unknown>;
}

interface Fixtures {
  home: string;
  /** Where the program lies. */
  folder: string;
  environment: Record<string, string>;
  program: ElectronProgram;
}

/** The program on Electron itself, where `ELECTRON_OVERRIDE_DIST_PATH` tells where that lies. */
export const test = base.extend<Fixtures, { display: string }>({
  display: [
    async ({}, use) => {
      if (!hasElectron) return use('');
      const { display, close } = await openScreen();
      await use(display);
      close();
    },
    { scope: 'worker' },
  ],
  home: async ({}, use) => {
    const home = await mkdtemp(join(tmpdir(), 'morva-pallex-'));
    await use(home);
    await rm(home, { recursive: true, force: true });
  },
  folder: '.',
  environment: async ({ home, display }, use) => {
    const nobody = 'http://127.0.0.1:9'; // without a cloud, as at home without a network
    await use({
      ...(process.env as Record<string, string>),
      DISPLAY: display,
      XDG_CONFIG_HOME: home,
      MORVA_PALLEX_ONDRIX_URL: nobody,
      MORVA_PALLEX_OPEN_WINDOW: 'true',
    });
  },
  program: async ({ home, folder, environment }, use) => {
    const [executablePath, args] = command(folder);
    const app = await _electron.launch({ executablePath, args, env: environment });
    const complaints: string[] = [];
    app.on('window', (page) =>
      page.on('console', (message) => message.type() === 'error' && complaints.push(message.text())),
    );
    const main = await app.firstWindow();
    await use({
      app,
      main,
      home,
      complaints,
      simulate: (part, command, ...args) => app.evaluate(runCommand, [part, command, args] as const),
    });
    await app.close();
  },
});

test.skip(!hasElectron, 'ELECTRON_OVERRIDE_DIST_PATH names no Electron');

/** Runs in the service process, where the simulated devices are. */
function runCommand(_electron: unknown, [part, command, args]: readonly [string, string, unknown[]]) {
  const stage = (globalThis as Record<symbol, unknown>)[Symbol.for('morva-pallex.simulator')] as {
    parts: Map<string, { commands: Record<string, (...args: unknown[]) => unknown> }>;
  };
  return stage.parts.get(part)!.commands[command](...args);
}
