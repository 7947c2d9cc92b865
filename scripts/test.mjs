// Sets up what the tests need and runs all of them: checks, unit tests, UI tests, and the running program in a browser.
import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { findBrowser, installBrowser } from './browser.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
const results = mkdtempSync('node_modules/.test-results-');
const failed = [];

/** Resolves whether it went well. What runs beside others says at its end what it has to say. */
async function run(name, command, { aside = false, env } = {}) {
  const started = Date.now();
  if (!aside) console.log(`\n— ${name}`);
  const step = spawn(command, {
    shell: true, // or Windows finds no "npm"
    stdio: ['ignore', aside ? 'pipe' : 'inherit', aside ? 'pipe' : 'inherit'],
    env: { ...process.env, ...env },
  });
  const said = [];
  for (const stream of [step.stdout, step.stderr]) stream?.on('data', (text) => said.push(text));
  const code = await new Promise((resolve) => step.on('close', resolve));
  if (aside) process.stdout.write(Buffer.concat([Buffer.from(`\n— ${name}\n`), ...said]));
  const seconds = Math.round((Date.now() - started) / 1000);
  console.log(`— ${name}: ${code === 0 ? 'passed' : 'FAILED'} in ${seconds} s`);
  if (code !== 0) failed.push(name);
  return code === 0;
}

if (!findBrowser()) installBrowser();
// The linter's cache tells when a file has changed, not when a function that it calls has.
rmSync('node_modules/.cache/eslint', { force: true });

if (await run('build', 'npm run -s build')) {
  // It takes long, but little of the machine: the tests in a browser don't wait for it.
  const checked = run('check', 'npm run -s check', { aside: true });
  await Promise.all([
    run('unit', `npm run -s unit -- --reporter=default --reporter=json --outputFile=${results}/unit.json`, {
      aside: true,
    }),
    run('ui', `npm run -s unit:ui -- --reporters=default --reporters=json --output-file=${results}/ui.json`, {
      aside: true,
    }),
  ]);
  await run('e2e', 'npx playwright test', { env: { PLAYWRIGHT_JSON_OUTPUT_NAME: `${results}/e2e.json` } });
  await checked;
}

/** Vitest and Playwright write different reports; both are turned into {passed, failed}. */
function counts(name) {
  const report = JSON.parse(readFileSync(`${results}/${name}.json`, 'utf8'));
  return report.stats
    ? { passed: report.stats.expected + report.stats.flaky, failed: report.stats.unexpected }
    : { passed: report.numPassedTests, failed: report.numFailedTests };
}

const total = { passed: 0, failed: 0 };
for (const name of ['unit', 'ui', 'e2e']) {
  try {
    const { passed, failed: broken } = counts(name);
    total.passed += passed;
    total.failed += broken;
  } catch {
    // A step that broke before its first test leaves no report; it is among the failed steps.
  }
}
rmSync(results, { recursive: true, force: true });

if (!process.env.ELECTRON_OVERRIDE_DIST_PATH)
  console.log('\nThe tests on Electron itself were left out: ELECTRON_OVERRIDE_DIST_PATH names no Electron.');
if (failed.length) console.log(`\nFailed: ${failed.join(', ')}`);
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exit(failed.length ? 1 : 0);
