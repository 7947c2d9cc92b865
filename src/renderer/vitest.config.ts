import { defineConfig } from 'vitest/config';
import { limits } from '../../tests/support/limits';

// What Angular's own test builder doesn't set.
export default defineConfig({
  test: {
    retry: process.env['CI'] ? 1 : 0,
    ...limits,
    setupFiles: ['tests/support/patience.ts'],
  },
});
