// Measures what a start spends on building all services, and what a changed setting costs.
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
  return {
    buildServicesMs: median(measured.map(({ buildServicesMs }) => buildServicesMs)),
    writeSettingMs: median(measured.map(({ writeSettingMs }) => writeSettingMs)),
  };
}

function runOnce() {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'));
  try {
    const env = { ...process.env, XDG_CONFIG_HOME: folder };
    return JSON.parse(execFileSync(process.execPath, [program], { env, encoding: 'utf8' }));
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
