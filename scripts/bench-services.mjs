// Measures what a start spends on building all services, what a changed setting costs, and what a new device costs
// among few others and among many.
import { build } from 'esbuild';
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const program = 'dist/bench/services.cjs';
const rounds = 9;

const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];

/** Resolves the medians in milliseconds. Each round is a new process, on the user's data of a first start. */
export async function benchServices() {
  await build({
    entryPoints: ['scripts/bench-services.ts'],
    outfile: program,
    bundle: true,
    platform: 'node',
    format: 'cjs',
    external: ['electron', 'vidoraapi', '@ostrel/morva-sdk'],
  });
  const measured = Array.from({ length: rounds }, runOnce);
  return Object.fromEntries(
    Object.keys(measured[0]).map((figure) => [figure, median(measured.map((round) => round[figure]))]),
  );
}

function runOnce() {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'));
  try {
    // Devices that answer at once: what remains is the program's own work.
    const env = {
      ...process.env,
      XDG_CONFIG_HOME: folder,
      SIMULATED_DEVICES: '',
      SIMULATED_DEVICES_PACE: '0',
    };
    const output = execFileSync(process.execPath, [program], {
      env,
      encoding: 'utf8',
      stdio: ['ignore', 'pipe', 'ignore'],
    });
    return JSON.parse(output.trim().split('\n').at(-1)); // after what the program logs
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
