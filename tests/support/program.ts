import { expect, test as base, type FrameLocator, type Locator, type Page } from '@playwright/test';
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type AppBridge } from '@shared/contract';
import { EventsDescriptor } from '@shared/events';
import { WindowType } from '@shared/models';
import { Bridge } from './bridge';
import { type DevicePage, devicePage } from './device-page';

export { expect };

declare global {
  /** What each page of the program is given; for code that a test runs in a page. */
  var appBridge: AppBridge;
}

/** A window of the program on the simulated desktop. */
export const windowOf = (desktop: Page, type: WindowType): Locator =>
  desktop.locator(`iframe[name="${type}"]`);
/** The page in it. */
export const pageOf = (desktop: Page, type: WindowType): FrameLocator =>
  windowOf(desktop, type).contentFrame();

interface Options {
  /** What the program is started with: `test.use({ env: { SIMULATED_DEVICES: 'altus-75' } })`. */
  env: Record<string, string>;
  args: string[];
}

export interface StartOptions extends Partial<Options> {
  /** Folder for the user's data; a new one unless the test starts the program again on old data. */
  home?: string;
}

/** Things still happen one after the other. A test that needs devices as slow as real ones says so. */
const QUICK = '0.01';

/** The running program with its simulated desktop, driven as a person would, plus the simulator's controls. */
export class Program {
  private constructor(
    readonly address: string,
    readonly home: string,
    readonly process: ChildProcess,
    readonly output: () => string,
  ) {}

  static async start(home: string, { env = {}, args = [] }: StartOptions = {}): Promise<Program> {
    const child = spawn(process.execPath, ['dist/simulator/desktop.cjs', ...args], {
      env: { ...process.env, PORT: '0', XDG_CONFIG_HOME: home, SIMULATED_DEVICES_PACE: QUICK, ...env },
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    let output = '';
    const address = await new Promise<string>((resolve, reject) => {
      const read = (chunk: Buffer) => {
        output += chunk;
        const found = /is running: (http:\S+)/.exec(output);
        if (found) resolve(found[1]);
      };
      child.stdout.on('data', read);
      child.stderr.on('data', read);
      child.once('exit', (code) => reject(new Error(`The program ended with ${code}:\n${output}`)));
    });
    return new Program(address, home, child, () => output);
  }

  /** Tells the simulator to do something: `program.simulate('devices', 'detach', id)`. */
  async simulate<T = unknown>(part: string, command: string, ...args: unknown[]): Promise<T> {
    const url = new URL(this.address);
    url.pathname = `/simulator/${part}/${command}`;
    const response = await fetch(url, { method: 'POST', body: JSON.stringify(args) });
    if (!response.ok) throw new Error(`${part}.${command}: ${await response.text()}`);
    const text = await response.text();
    return (text ? JSON.parse(text) : undefined) as T;
  }

  /** All that the program has logged. */
  async logs(): Promise<string> {
    const folder = join(this.home, 'Morva Pallex', 'logs');
    const names = await readdir(folder);
    return (await Promise.all(names.map((name) => readFile(join(folder, name), 'utf8')))).join('');
  }

  async stop(signal: NodeJS.Signals = 'SIGTERM'): Promise<number | null> {
    if (this.process.exitCode !== null || this.process.signalCode !== null) return this.process.exitCode;
    const ended = new Promise<number | null>((resolve) => this.process.once('exit', resolve));
    this.process.kill(signal);
    return ended;
  }
}

interface Fixtures {
  /** For tests that start the program themselves, or several times; adds to the options. */
  startProgram(options?: StartOptions): Promise<Program>;
  program: Program;
  /** The simulated desktop in the browser. */
  desktop: Page;
  /** The page in the program's main window. */
  mainWindow: FrameLocator;
  /** Speaks for the page in the main window. */
  bridge: Bridge;
  /** Plugs a device in, by the name of its data file, and opens its page as a user does. */
  openDevice(dataFile: string, changes?: object): Promise<DevicePage>;
}

export const test = base.extend<Options & Fixtures>({
  env: [{}, { option: true }],
  args: [[], { option: true }],
  startProgram: async ({ env, args }, use) => {
    const started: Program[] = [];
    const homes: string[] = [];
    await use(async (options = {}) => {
      const home = options.home ?? (await mkdtemp(join(tmpdir(), 'morva-pallex-')));
      if (!options.home) homes.push(home);
      const program = await Program.start(home, {
        env: { ...env, ...options.env },
        args: options.args ?? args,
      });
      started.push(program);
      return program;
    });
    await Promise.all(started.map((program) => program.stop()));
    await Promise.all(homes.map((home) => rm(home, { recursive: true, force: true })));
  },
  program: async ({ startProgram }, use) => use(await startProgram()),
  desktop: async ({ page, program }, use) => {
    await page.goto(program.address);
    await use(page);
  },
  mainWindow: async ({ desktop }, use) => use(pageOf(desktop, WindowType.Main)),
  bridge: async ({ mainWindow }, use) => use(new Bridge(mainWindow)),
  openDevice: async ({ program, mainWindow, bridge }, use) => {
    await use(async (dataFile, changes) => {
      const id = await program.simulate<number>('devices', 'attach', dataFile, changes);
      const find = async () => {
        const devices = await bridge.invoke(EventsDescriptor.RequestConnectedDevices);
        return devices.find(({ deviceId }) => deviceId === String(id));
      };
      await expect.poll(find).toBeDefined();
      const { customName, deviceName } = (await find())!;
      const page = devicePage(mainWindow);
      await page.open(customName || deviceName);
      return { id, ...page };
    });
  },
});
