// Builds the program and the simulator into `dist`. With `--no-ui` the UI stays as it was built last.
import { build } from 'esbuild';
import { spawnSync } from 'node:child_process';
import { cpSync, existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));

/** Modules that the program finds where it runs: the shell and the maker's two closed modules. */
const closedModules = ['electron', '@ostrel/morva-sdk', 'vidoraapi'];

const node = { platform: 'node', format: 'cjs', target: 'node20' };
const page = { platform: 'browser', format: 'iife', target: 'es2022' };

/** Shown on the help page. */
const revision = spawnSync('git', ['rev-parse', '--short', 'HEAD'], { encoding: 'utf8' }).stdout?.trim();

const bundles = [
  {
    entry: 'src/main/main.ts',
    out: 'dist/main/main.cjs',
    ...node,
    external: closedModules,
    supported: { 'dynamic-import': false }, // `require`, which closed modules are made for
    // Its form for Node is 150 small modules, which cost a third of the time that the program takes to load.
    alias: { rxjs: './node_modules/rxjs/dist/esm/index.js' },
    define: {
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

async function buildPrograms() {
  await Promise.all(
    bundles.map(({ entry, out, ...options }) =>
      build({
        entryPoints: [entry],
        outfile: out,
        bundle: true,
        sourcemap: 'linked',
        minifySyntax: true,
        logLevel: 'warning',
        loader: { '.svg': 'text', '.png': 'dataurl' },
        ...options,
      }),
    ),
  );
  cpSync('src/main/assets', 'dist/main/assets', { recursive: true });
}

/** The UI's own builder takes seconds, so it runs only when one of its files has changed. */
function buildUi() {
  const stampFile = 'dist/renderer/.built-from';
  const stamp = uiSources()
    .map((file) => `${file} ${statSync(file).mtimeMs}`)
    .join('\n');
  if (existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stamp) return;
  const ng = spawnSync(process.execPath, ['node_modules/@angular/cli/bin/ng.js', 'build', 'ui'], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, NG_BUILD_OPTIMIZE_CHUNKS: '1' }, // few files: a page waits for each of them
  });
  if (ng.status !== 0) process.exit(ng.status ?? 1);
  writeFileSync(stampFile, stamp);
}

function uiSources() {
  const below = (folder) =>
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => join(entry.parentPath, entry.name));
  return [...below('src/renderer'), ...below('src/shared'), 'angular.json', 'package-lock.json'];
}

await buildPrograms();
if (!process.argv.includes('--no-ui')) buildUi();
