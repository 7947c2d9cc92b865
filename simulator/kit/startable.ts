import { execFileSync } from 'node:child_process';
import { copyFileSync, existsSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';

/** Runs the script that has the name of the program and lies beside it, so it serves any script, also a newer one. */
const main = `
  const script = process.execPath.replace(/exe$/, 'cjs');
  require('node:module').createRequire(script)(script);`;

/** By which Node.js knows that it holds a program of its own. */
const fuse = 'NODE_SEA_FUSE_fce680ab2cc467b6e072b8b5df1996b2';

/**
 * What starts a script as a program. Windows starts no scripts, so there it is a copy of Node.js, which is made at the
 * first start.
 */
export function startable(script: string): string {
  if (process.platform !== 'win32') return script;
  const program = script.replace(/cjs$/, 'exe');
  if (existsSync(program)) return program;

  const folder = mkdtempSync(join(dirname(script), 'program-'));
  const inFolder = (name: string) => join(folder, name);
  const node = (...args: string[]) => execFileSync(process.execPath, args, { stdio: 'ignore' });
  try {
    writeFileSync(inFolder('main.cjs'), main);
    const config = {
      main: inFolder('main.cjs'),
      output: inFolder('blob'),
      disableExperimentalSEAWarning: true,
    };
    writeFileSync(inFolder('config.json'), JSON.stringify(config));
    node('--experimental-sea-config', inFolder('config.json'));
    copyFileSync(process.execPath, inFolder('program.exe'));
    const postject = createRequire(__filename).resolve('postject/dist/cli.js');
    node(postject, inFolder('program.exe'), 'NODE_SEA_BLOB', inFolder('blob'), '--sentinel-fuse', fuse);
    put(inFolder('program.exe'), program);
  } finally {
    rmSync(folder, { recursive: true, force: true, maxRetries: 10 });
  }
  return program;
}

/** In one step, since another start may look for the program at this moment. A virus scanner holds a new one for a while. */
function put(fresh: string, program: string): void {
  for (let tries = 1; !existsSync(program); tries++) {
    try {
      renameSync(fresh, program);
    } catch (error) {
      if (tries === 100) throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 100);
    }
  }
}
