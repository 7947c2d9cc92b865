// Sets up what the tests need and runs all of them: checks, unit tests, UI tests, and the running program in a browser.
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { findBrowser, installBrowser } from './browser.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
const results = mkdtempSync(join(tmpdir(), 'morva-pallex-results-'));
const resultFile = (name) => join(results, `${name}.json`);

if (!findBrowser()) installBrowser();

const vitest = 'node_modules/vitest/vitest.mjs';
const steps = [
  { name: 'check', run: ['npm', 'run', '-s', 'check'] },
  {
    name: 'unit',
    run: [
      'node',
      vitest,
      'run',
      '--reporter=default',
      '--reporter=json',
      `--outputFile=${resultFile('unit')}`,
    ],
  },
  { name: 'build', run: ['node', 'scripts/build.mjs'] },
  {
    name: 'ui',
    run: [
      'node',
      'node_modules/@angular/cli/bin/ng.js',
      'test',
      '--watch=false',
      '--reporters=default',
      '--reporters=json',
      `--output-file=${resultFile('ui')}`,
    ],
  },
  {
    name: 'e2e',
    run: ['node', 'node_modules/@playwright/test/cli.js', 'test'],
    env: { PLAYWRIGHT_JSON_OUTPUT_NAME: resultFile('e2e') },
  },
];

const failed = steps.filter(({ name, run: [command, ...args], env }) => {
  const started = Date.now();
  console.log(`\n— ${name}`);
  const { status } = spawnSync(command, args, {
    stdio: ['ignore', 'inherit', 'inherit'],
    env: { ...process.env, ...env },
  });
  console.log(
    `— ${name}: ${status === 0 ? 'passed' : 'FAILED'} in ${Math.round((Date.now() - started) / 1000)} s`,
  );
  return status !== 0;
});

/** Vitest and Playwright write different reports; both are turned into {passed, failed}. */
function counts(name) {
  const report = JSON.parse(readFileSync(resultFile(name), 'utf8'));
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
if (failed.length) console.log(`\nFailed: ${failed.map(({ name }) => name).join(', ')}`);
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exit(failed.length ? 1 : 0);
