import { defineConfig } from '@playwright/test';
import { findBrowser } from './scripts/browser.mjs';

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.e2e.ts',
  outputDir: 'test-results',
  fullyParallel: true,
  workers: 5,
  // A busy machine may cost a test its time limit once; the report still names it as flaky.
  retries: 1,
  // These only tell how long a broken test waits.
  timeout: 180_000,
  expect: { timeout: 30_000, toPass: { timeout: 60_000 } },
  reporter: process.env.PLAYWRIGHT_JSON_OUTPUT_NAME ? [['list'], ['json']] : 'list',
  use: {
    actionTimeout: 60_000,
    // Wide enough for notices beside the windows.
    viewport: { width: 1800, height: 900 },
    // What still moves can't be clicked, and costs time.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: {
      executablePath: findBrowser(),
      args: ['--disable-background-networking', '--disable-component-update', '--disable-sync'],
    },
    // Recording costs a third of the time.
    trace: 'on-first-retry',
  },
});
