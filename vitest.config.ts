import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

// Unit tests of everything but the UI, whose tests run in Angular's own builder (`ng test`).
export default defineConfig({
  resolve: {
    alias: {
      '@shared': fileURLToPath(new URL('src/shared', import.meta.url)),
      electron: fileURLToPath(new URL('tests/support/electron.ts', import.meta.url)),
      '@ostrel/morva-sdk': fileURLToPath(new URL('simulator/devices/src', import.meta.url)),
    },
  },
  test: {
    // Simulated devices: none on the desk at first, quick, and without a memory that tests would share.
    env: { SIMULATED_DEVICES: '', SIMULATED_DEVICES_PACE: '0', SIMULATED_DEVICES_MEMORY: 'off' },
    include: ['src/{shared,main,preload}/**/*.spec.ts', 'simulator/**/*.spec.ts', 'scripts/**/*.spec.ts'],
  },
});
