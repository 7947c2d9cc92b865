#!/usr/bin/env node
import { setTimeout as wait } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { tellDevice } from '../devices/src/updater-mailbox';
import { versionsIn } from './firmware-package';
import { isHeld, takeOrders } from './orders';

/** What the program ends with. */
const codes = { done: 0, failed: 22, putInCase: 28 };

/**
 * Has to divide 50, or the loop below would never meet the point where it holds or breaks off.
 * With 5 there are 21 steps, about 3.2 seconds at pace 1.
 */
const STEP_PERCENT = 5;
const STEP_MS = 150;
const pace = Number(process.env.SIMULATED_DEVICES_PACE ?? 1);
/** How long a device may take to answer; a quick one still has to start. */
const PATIENCE_MS = Math.max(1000, 6000 * pace);

/** The maker's options have one dash, which means something else to Node. */
const args = process.argv.slice(2).map((arg) => (/^-\w{2,}$/.test(arg) ? `-${arg}` : arg));

/**
 * Unknown options make parseArgs throw, so each one a caller may pass has to be listed, even if
 * nothing reads it.
 */
const { values: options } = parseArgs({
  args,
  options: {
    v: { type: 'boolean', short: 'v' },
    p: { type: 'string', short: 'p' },
    f: { type: 'string', short: 'f' },
    alltargets: { type: 'boolean' },
    d: { type: 'boolean', short: 'd' },
    l: { type: 'boolean', short: 'l' },
    esn: { type: 'string' },
    region: { type: 'string' },
    lang: { type: 'string' },
    tuneregion: { type: 'string' },
  },
});

/**
 * Puts the device into update mode, counts up the progress, then brings the device back with its
 * new versions.
 */
async function update(productId: string, file: string): Promise<number> {
  // Taken before anything can fail, so a run with a bad file uses up its orders too.
  const { exitCode = codes.done, breaksOff } = takeOrders();
  // Product IDs come as hexadecimal text: "0a1f" becomes 2591.
  const device = { productID: parseInt(productId, 16), serial: options.esn };
  const versions = await versionsIn(file);
  if (!versions || !(await tellDevice({ ...device, isInUpdateMode: true }, PATIENCE_MS))) return codes.failed;

  for (let percent = 0; percent <= 100; percent += STEP_PERCENT) {
    console.log(`${percent}% updating..`);
    await wait(STEP_MS * pace);
    while (percent === 50 && isHeld()) await wait(20);
    // Comes after the hold, so a held run dies only once let go. The device stays in update mode,
    // as nobody tells it otherwise.
    if (percent === 50 && breaksOff) process.kill(process.pid, 'SIGKILL');
  }
  // Other failures also leave the device in update mode; code 28 still installs the versions and
  // is returned afterwards.
  if (exitCode !== codes.done && exitCode !== codes.putInCase) return exitCode;
  const isBack = await tellDevice({ ...device, ...versions, isInUpdateMode: false }, PATIENCE_MS);
  return isBack ? exitCode : codes.failed;
}

async function run(): Promise<number> {
  if (options.v) {
    console.log('Morva Firmware Update 7.4.2');
    return codes.done;
  }
  return options.p && options.f ? update(options.p, options.f) : codes.failed;
}

void run().then((code) => process.exit(code));
