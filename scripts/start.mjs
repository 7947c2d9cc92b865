// Builds what has changed and runs the program on the simulated desktop, in this very process: a signal reaches it.
import { spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { fileURLToPath } from 'node:url';

// Nothing stays behind when npm is killed.
const npm = process.ppid;
const endWithNpm = () => process.ppid !== npm && process.kill(process.pid, 'SIGTERM');
if (process.env.npm_lifecycle_event) setInterval(endWithNpm, 200).unref();

if (process.argv.includes('--watch')) await import('./watch.mjs');
else run();

function run() {
  const build = spawnSync(process.execPath, [fileURLToPath(new URL('build.mjs', import.meta.url))], {
    stdio: 'inherit',
  });
  if (build.status !== 0) process.exit(build.status ?? 1);
  createRequire(import.meta.url)('../dist/simulator/desktop.cjs');
}
