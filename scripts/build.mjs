// Builds the program and the simulator into `dist`. Several starts may do so at the same moment.
import { build } from 'esbuild';
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));

/** Modules that the program finds where it runs: the shell and the maker's two closed modules. */
const closedModules = ['electron', '@ostrel/morva-sdk', 'vidoraapi'];

const node = { platform: 'node', format: 'cjs', target: 'node20' };
const page = { platform: 'browser', format: 'iife', target: 'es2022' };

/** Shown on the help page. */
const revision = spawnSync('git', ['rev-parse', '--short', 'HEAD'], { encoding: 'utf8' }).stdout?.trim();

const bundles = (pagesFolder) => [
  {
    entry: 'src/main/main.ts',
    out: 'dist/main/main.cjs',
    ...node,
    external: closedModules,
    supported: { 'dynamic-import': false }, // `require`, which closed modules are made for
    minifyWhitespace: true, // each start reads the comments, too
    lineLimit: 200, // an error shows its whole line
    // Its form for Node is 150 small modules, which cost a third of the time that the program takes to load.
    alias: { rxjs: './node_modules/rxjs/dist/esm/index.js' },
    define: {
      'process.env.PAGES_FOLDER': JSON.stringify(relative('dist', pagesFolder).replaceAll('\\', '/')),
      'process.env.COMMIT_ID': JSON.stringify(revision || 'n/a'),
      'process.env.NODE_ENV': JSON.stringify(process.env.NODE_ENV ?? 'production'),
    },
  },
  { entry: 'src/preload/preload.ts', out: 'dist/preload/preload.cjs', ...node, external: ['electron'] },
  { entry: 'simulator/devices/src/index.ts', out: 'simulator/devices/dist/index.cjs', ...node },
  { entry: 'simulator/cameras/src/index.ts', out: 'simulator/cameras/dist/index.cjs', ...node },
  { entry: 'simulator/desktop/launch.ts', out: 'dist/simulator/desktop.cjs', ...node },
  { entry: 'simulator/surroundings.ts', out: 'dist/simulator/surroundings.cjs', ...node },
  { entry: 'simulator/desktop/page/main.ts', out: 'dist/simulator/page/main.js', ...page },
  { entry: 'simulator/cloud/main.ts', out: 'dist/simulator/cloud.cjs', ...node },
  { entry: 'simulator/firmware-updater/main.ts', out: 'dist/simulator/firmware-updater.cjs', ...node },
  { entry: 'simulator/softphone-helper/main.ts', out: 'dist/simulator/softphone-helper.cjs', ...node },
];

async function buildPrograms(pagesFolder) {
  const built = await Promise.all(
    bundles(pagesFolder).map(({ entry, out, ...options }) =>
      build({
        entryPoints: [entry],
        outfile: out,
        write: false,
        bundle: true,
        sourcemap: 'linked',
        minifySyntax: true,
        logLevel: 'warning',
        loader: { '.svg': 'text', '.png': 'dataurl' },
        ...options,
      }),
    ),
  );
  const assets = below('src/main/assets').map((file) => ({
    path: join('dist/main', relative('src/main', file)),
    contents: readFileSync(file),
  }));
  for (const { path, contents } of [...built.flatMap(({ outputFiles }) => outputFiles), ...assets])
    await put(path, contents);
}

/** Another start may read the file at this moment: it finds the old one or the new one, never a part. */
async function put(file, contents) {
  if (existsSync(file) && readFileSync(file).equals(contents)) return;
  const fresh = `${file}.${process.pid}`;
  mkdirSync(dirname(file), { recursive: true });
  const isProgram = Buffer.from(contents.subarray(0, 2)).equals(Buffer.from('#!'));
  writeFileSync(fresh, contents, { mode: isProgram ? 0o755 : 0o644 });
  await move(fresh, file);
}

/** On Windows a virus scanner holds each new file for a moment. */
async function move(from, to) {
  for (let tries = 1; ; tries++) {
    try {
      return renameSync(from, to);
    } catch (error) {
      if (process.platform !== 'win32' || tries === 50) throw error;
      await setTimeout(100);
    }
  }
}

/**
 * Builds the pages if something has changed, for this takes seconds. Each build has a folder of its own, named after
 * what it was made from: a running program goes on with the pages that it came with.
 */
async function buildPages(folder) {
  if (!existsSync(folder)) {
    const unfinished = `dist/unfinished-pages-${process.pid}`;
    const ng = spawnSync(
      process.execPath,
      ['node_modules/@angular/cli/bin/ng.js', 'build', 'ui', `--output-path=${unfinished}`],
      {
        stdio: ['ignore', 'ignore', 'inherit'],
        env: { ...process.env, NG_BUILD_OPTIMIZE_CHUNKS: '1' }, // few files: a page waits for each of them
      },
    );
    if (ng.status !== 0) process.exit(ng.status ?? 1);
    mkdirSync(dirname(folder), { recursive: true });
    await move(join(unfinished, 'browser'), folder).catch((error) => {
      if (!existsSync(folder)) throw error; // else another start was faster
    });
    rmSync(unfinished, { recursive: true, force: true, maxRetries: 10 });
  }
  utimesSync(folder, new Date(), new Date());
  forgetOldPages(dirname(folder));
}

function forgetOldPages(folder) {
  const builds = readdirSync(folder)
    .map((name) => join(folder, name))
    .sort((one, other) => statSync(other).mtimeMs - statSync(one).mtimeMs);
  for (const old of builds.slice(5)) rmSync(old, { recursive: true, force: true, maxRetries: 10 });
}

function pagesFolderOfToday() {
  const digest = createHash('sha256');
  const isBuilt = (file) => !/\.(md|spec\.ts)$/.test(file);
  for (const file of [...below('src/renderer'), ...below('src/shared')].filter(isBuilt).sort())
    digest.update(file).update(readFileSync(file));
  for (const file of ['angular.json', 'package-lock.json']) digest.update(readFileSync(file));
  return `dist/renderer/${digest.digest('hex').slice(0, 12)}`;
}

const below = (folder) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name));

/** Whoever names a folder keeps the pages there up to date. */
export const pagesFolder = process.env.PAGES_FOLDER ?? pagesFolderOfToday();
await buildPages(pagesFolder);
await buildPrograms(pagesFolder);
