import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import { limits } from './tests/support/limits';

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url));

// Unit tests of everything but the UI, whose tests run in Angular's own builder (`ng test`).
export default defineConfig({
  resolve: {
    alias: [
      { find: '@shared', replacement: path('src/shared') },
      { find: /^electron$/, replacement: path('tests/support/electron.ts') },
      { find: '@ostrel/morva-sdk', replacement: path('simulator/devices/src') },
      { find: 'vidoraapi', replacement: path('simulator/cameras/src') },
    ],
  },
  test: {
    ...limits,
    setupFiles: ['tests/support/patience.ts'],
    retry: process.env.CI ? 1 : 0, // as in the end-to-end tests
    // Simulated devices: none on the desk at first, quick, and without a memory that tests would share.
    env: { SIMULATED_DEVICES: '', SIMULATED_DEVICES_PACE: '0', SIMULATED_DEVICES_MEMORY: 'off' },
    include: ['src/{shared,main,preload}/**/*.spec.ts', 'simulator/**/*.spec.ts', 'scripts/**/*.spec.ts'],
  },
});
