import { defineConfig } from 'vitest/config';

// What Angular's own test builder doesn't set. A busy machine may take its time.
export default defineConfig({
  test: {
    retry: process.env['CI'] ? 2 : 0,
    testTimeout: 20_000,
    expect: { poll: { timeout: 10_000 } },
  },
});
