// Measures speed and memory. Each figure is a ratio, or a difference, between two things measured in turn in this run:
// machines differ and are noisy, and what matters is what the program adds to the bare minimum.
import { _electron, chromium } from '@playwright/test';
import { build } from 'esbuild';
import { spawn, spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { gzipSync } from 'node:zlib';
import { benchServices } from './bench-services.mjs';
import { findBrowser, installBrowser } from './browser.mjs';
import { pagesFolder } from './build.mjs'; // and with it the built program
import { electronPath, electronSwitches, hasElectron, openScreen } from './find-electron.cjs';

// Relative paths such as `dist/bench` count from the folder above this one, wherever the command
// was started.
process.chdir(fileURLToPath(new URL('..', import.meta.url)));

const ROUNDS = 7;
const REQUESTS = 500;
const deviceTile = 'app-device-tile';

/**
 * Sorts a copy and takes the middle: of 7 values the one at index 3. Of an even number it takes
 * the upper of the middle two. One slow round therefore doesn't move a figure.
 */
const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];
const results = [];
/**
 * Shows two decimals below 10 and none from there on: 1.043 becomes 1.04, 812.6 becomes 813. The
 * goal is only printed beside the figure; nothing fails when it is missed.
 */
const report = (what, value, unit, goal) =>
  results.push({ what, measured: `${value.toFixed(value < 10 ? 2 : 0)} ${unit}`, goal: goal ?? '' });

/**
 * Makes the yardstick: a page built by Angular, and a main program and preload script bundled like
 * the real ones. A failed page build ends the benchmark, as there would be nothing to compare
 * with.
 */
async function buildBareProgram() {
  const ng = ['node_modules/@angular/cli/bin/ng.js', 'build', 'bare-page'];
  if (spawnSync(process.execPath, ng, { stdio: ['ignore', 'ignore', 'inherit'] }).status !== 0)
    process.exit(1);
  await build({
    entryPoints: ['tests/bench/bare-program.ts', 'tests/bench/bare-preload.ts'],
    outdir: 'dist/bench',
    outExtension: { '.js': '.cjs' },
    bundle: true,
    platform: 'node',
    external: ['electron'],
  });
  // Electron is given the folder `dist/bench` and learns from this file what to run. The simulated
  // desktop is given the path of the program itself.
  writeFileSync(
    'dist/bench/package.json',
    JSON.stringify({ name: 'bare-program', version: '1.0.0', main: 'bare-program.cjs' }),
  );
}

/** Starts a program on the simulated desktop and waits until its main window shows `selector`. */
async function open(browser, selector, env = {}) {
  // A new folder for each start, so that no settings of an earlier round are found; `close`
  // removes it.
  const home = mkdtempSync(join(tmpdir(), 'morva-pallex-bench-'));
  const page = await browser.newPage();
  // Taken after the browser's tab is open, so the tab isn't counted, but the start of the process
  // is.
  const started = performance.now();
  const child = spawn(process.execPath, ['dist/simulator/desktop.cjs'], {
    env: { ...process.env, PORT: '0', XDG_CONFIG_HOME: home, ...env },
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  // Ends the child if the benchmark exits early. `close` takes the listener off again, else the 14
  // starts of one `measureStart` would leave 14 of them on `process`.
  const endWithBench = () => child.kill();
  process.once('exit', endWithBench);
  // Port 0 lets the system choose a free port, so the address is known only from what the child
  // prints. Output comes in pieces, hence the search through all of it so far.
  const address = await new Promise((resolve) => {
    let output = '';
    child.stdout.on('data', (chunk) => {
      output += chunk;
      const found = /http:\/\/127\.0\.0\.1:\S+/.exec(output);
      if (found) resolve(found[0]);
    });
  });
  await page.goto(address);
  await page.frameLocator('iframe[name="Main"]').locator(selector).first().waitFor();
  const startMs = performance.now() - started;
  return {
    startMs,
    pid: child.pid,
    page: page.frame({ name: 'Main' }),
    async close() {
      // Listens before the kill, so that the exit can't be missed. The folder goes last, when the
      // process can no longer write to it.
      const ended = new Promise((resolve) => child.once('exit', resolve));
      child.kill();
      await ended;
      process.off('exit', endWithBench);
      await page.close();
      rmSync(home, { recursive: true, force: true });
    },
  };
}

/** The same on Electron itself. */
async function openOnElectron(folder, selector) {
  const home = mkdtempSync(join(tmpdir(), 'morva-pallex-bench-'));
  const started = performance.now();
  const app = await _electron.launch({
    executablePath: electronPath(),
    args: [...electronSwitches, folder],
    env: { ...process.env, XDG_CONFIG_HOME: home, MORVA_PALLEX_OPEN_WINDOW: 'true' },
  });
  const page = await app.firstWindow();
  await page.locator(selector).first().waitFor();
  return {
    startMs: performance.now() - started,
    page,
    async close() {
      await app.close();
      rmSync(home, { recursive: true, force: true });
    },
  };
}

const bareSelector = 'bare-page button';

/** The program and the least that a program can be, on either shell. */
const shells = {
  'the simulated desktop': {
    // These must stay functions: `browser` is assigned only near the end of the script, and
    // reading it while this table is built would throw.
    program: () => open(browser, deviceTile),
    bare: () =>
      open(browser, bareSelector, { SIMULATED_PROGRAM: join(process.cwd(), 'dist/bench/bare-program.cjs') }),
    goals: { start: '1.5 ×', request: '1.05 ×' },
  },
  Electron: {
    program: () => openOnElectron('.', deviceTile),
    bare: () => openOnElectron('dist/bench', bareSelector),
    goals: { start: '1.2 ×', request: '1.05 ×' },
  },
};

async function measureStart(shell) {
  const { program, bare, goals } = shells[shell];
  const times = { program: [], bare: [] };
  // Program and bare page take turns within each round, so that a slow spell of the machine falls
  // on both and largely cancels out in the ratio.
  for (let round = 0; round < ROUNDS; round++) {
    for (const [name, start] of Object.entries({ program, bare })) {
      const running = await start();
      times[name].push(running.startMs);
      await running.close();
    }
  }
  report(`on ${shell}: start to visible device list`, median(times.program), 'ms', '2000 ms');
  // Medians of 900 ms and 600 ms, for example, give 1.50 ×.
  report('… against a bare page', median(times.program) / median(times.bare), '×', goals.start);
}

/** Runs in the page: time for one request after another, and for many at once. */
const timeRequests = async ([name, count]) => {
  // Playwright sends this function to the page as text, so it can use only its arguments and the
  // page's globals. Each page is asked by its own name: `road` in the program, `echo` in the bare
  // one.
  const ask = {
    road: () => globalThis.appBridge.ipc.invoke('is-os-windows-10-or-earlier'),
    echo: () => globalThis.echo(false),
  }[name];
  // The first request is left out of the time, as it may pay for what is set up once.
  await ask();
  const started = performance.now();
  for (let n = 0; n < count; n++) await ask();
  const inTurn = performance.now() - started;
  const burstStarted = performance.now();
  await Promise.all(Array.from({ length: count }, ask));
  return { inTurn, burst: performance.now() - burstStarted };
};

async function measureRequests(shell) {
  const { goals, ...start } = shells[shell];
  const program = await start.program();
  // Only `open` gives a pid, so memory is measured on the simulated desktop and skipped on
  // Electron.
  if (program.pid) await measureMemory(program); // before the requests, which leave garbage of their own
  const bare = await start.bare();
  const road = [];
  const echo = [];
  for (let round = 0; round < ROUNDS; round++) {
    road.push(await program.page.evaluate(timeRequests, ['road', REQUESTS]));
    echo.push(await bare.page.evaluate(timeRequests, ['echo', REQUESTS]));
  }
  // `key` is `inTurn` or `burst`. Each median is taken before dividing, so the two sides need not
  // come from the same round.
  const ratio = (key) => median(road.map((time) => time[key])) / median(echo.map((time) => time[key]));
  report(
    `on ${shell}: a request through the whole road against a bare echo`,
    ratio('inTurn'),
    '×',
    goals.request,
  );
  // 500 requests in a median burst of 250 ms would be 2000 per second.
  report(
    'requests per second, many at once',
    (REQUESTS / median(road.map(({ burst }) => burst))) * 1000,
    '/s',
  );
  report('… time against the bare echo', ratio('burst'), '×');
  await program.close();
  await bare.close();
}

/** Runs in the page: time from the press of a button on the rail until the page that it leads to is drawn. */
const timeSwitches = async (rounds) => {
  const times = [];
  for (let round = 0; round < rounds; round++) {
    // Two switches a round, so 7 rounds give 14 times. Going back and forth makes each click lead
    // to a page that isn't shown yet.
    for (const id of ['settings', 'help']) {
      const started = performance.now();
      document.getElementById(id).click();
      // Looks once per drawn frame, and at least one frame after the click, until the button is
      // marked as current and the page has its heading.
      do await new Promise(requestAnimationFrame);
      while (!document.querySelector(`#${id}[aria-current=page]`) || !document.querySelector('main h1'));
      times.push(performance.now() - started);
    }
  }
  return times;
};

async function measurePages() {
  const program = await shells['the simulated desktop'].program();
  // Asked before any switch of pages, so that scripts loaded for later pages don't count. The
  // pattern keeps what follows `/pages/`, which is also the file's path within `pagesFolder`.
  const scripts = await program.page.evaluate(() =>
    performance.getEntriesByType('resource').flatMap(({ name }) => name.match(/(?<=\/pages\/).*\.js/) ?? []),
  );
  // The set counts a script once even if it was requested twice. The sizes are those of gzip at
  // its default level.
  const kilobytes = [...new Set(scripts)].map(
    (file) => gzipSync(readFileSync(join(pagesFolder, file))).length / 1000,
  );
  report(
    "code of the main window's first page, compressed",
    kilobytes.reduce((sum, size) => sum + size, 0),
    'kB',
    '130 kB',
  );
  report(
    'from one page to another',
    median(await program.page.evaluate(timeSwitches, ROUNDS)),
    'ms',
    '35 ms',
  );
  await program.close();
}

/** Runs in the page: how long people wait for their marks, how long the model takes, and how long the page stands still. */
const timeDetections = async (rounds) => {
  const marked = [];
  const model = [];
  // The original is kept, for the replacement still has to send each message on. The page is
  // closed after the measurement, so nothing puts it back.
  const { postMessage } = Worker.prototype;
  Worker.prototype.postMessage = function (message, ...rest) {
    const taken = performance.now();
    // The model's own time comes with the answer. The mark is timed one animation frame later,
    // when the page gets to draw it.
    const onAnswer = ({ data }) => {
      model.push(data.faces[0].time);
      requestAnimationFrame(() => marked.push(performance.now() - taken));
    };
    // Only pictures are timed; other messages to a worker pass through untouched.
    if (message instanceof VideoFrame) this.addEventListener('message', onAnswer, { once: true });
    return postMessage.call(this, message, ...rest);
  };
  let standstill = 0;
  // Timers without delay follow each other closely while the page is free. If one comes 80 ms
  // after the last, something held the page for about that long; the longest gap is kept.
  for (let last = performance.now(); marked.length < rounds;) {
    await new Promise((resolve) => setTimeout(resolve));
    const now = performance.now();
    standstill = Math.max(standstill, now - last);
    last = now;
  }
  return { marked, model, standstill };
};

async function measureDetection() {
  const program = await open(browser, deviceTile, { SIMULATED_DEVICES: 'vidora-50', SIMULATED_CAMERAS: '' });
  const press = (name) => program.page.getByRole('button', { name }).first().click();
  await press('Open Morva Vidora 50');
  await program.page.locator('app-device-details').getByRole('button', { name: 'Settings' }).click();
  await program.page.getByRole('tab', { name: 'Camera' }).dispatchEvent('click'); // the panel still moves
  await press('Set up');
  await program.page.getByRole('button', { name: 'OK' }).click();
  const { marked, model, standstill } = await program.page.evaluate(timeDetections, ROUNDS);
  report(
    'from a picture to its marks against the model alone',
    median(marked) / median(model),
    '×',
    '1.05 ×',
  );
  report('… for so long the page stands still', standstill, 'ms', '100 ms');
  await program.close();
}

/**
 * `rss=` prints the number without a heading, in kilobytes: 102400 gives 100.
 */
const residentMb = (pid) =>
  Number(spawnSync('ps', ['-o', 'rss=', '-p', String(pid)], { encoding: 'utf8' }).stdout) / 1024;

async function measureMemory(program) {
  const node = spawn(process.execPath, ['-e', 'setInterval(() => {}, 1000)'], { stdio: 'ignore' });
  // Both processes get time to settle, so that the work of starting doesn't count.
  await new Promise((resolve) => setTimeout(resolve, 5000));
  report(
    'memory of the service process over a bare Node process',
    residentMb(program.pid) - residentMb(node.pid),
    'MB',
    '55 MB',
  );
  node.kill();
}

async function measureServices() {
  const { buildServicesMs, writeSettingMs, attachMs, attachInCrowdMs } = await benchServices();
  report('building all services', buildServicesMs, 'ms');
  report('writing a setting', writeSettingMs, 'ms');
  // The numbers in this text follow from `batch` and `crowd` in bench-services.ts: 40 devices are
  // there before the first timed batch, 40 + 40 + 200 before the second. Change them together.
  report('a new device among 280 others against one among 40', attachInCrowdMs / attachMs, '×', '1.5 ×');
}

if (!findBrowser()) installBrowser();
await buildBareProgram();
// Comes before the browser is launched, which would compete for the processor.
await measureServices();
const browser = await chromium.launch({ executablePath: findBrowser() });
await measureStart('the simulated desktop');
await measurePages();
await measureRequests('the simulated desktop');
await measureDetection();
await browser.close();
if (hasElectron) await measureElectron();
console.table(results);
// The simulated cloud and call programs would keep the process.
process.exit();

async function measureElectron() {
  const screen = await openScreen();
  // `openOnElectron` hands on this process's environment, so the screen must be set before the
  // first start.
  process.env.DISPLAY = screen.display;
  // Loaded only here, when Electron is there to be measured; `createRequire` is needed because the
  // bundle is CommonJS.
  const { provideSurroundings } = createRequire(import.meta.url)('../dist/simulator/surroundings.cjs');
  const startCloud = await provideSurroundings();
  startCloud?.();
  await measureStart('Electron');
  await measureRequests('Electron');
  screen.close();
}
