import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

// Unit tests of everything but the UI, whose tests run in Angular's own builder (`ng test`).
export default defineConfig({
  resolve: { alias: { '@shared': fileURLToPath(new URL('src/shared', import.meta.url)) } },
  test: {
    include: ['src/{shared,main,preload}/**/*.spec.ts', 'simulator/**/*.spec.ts', 'scripts/**/*.spec.ts'],
  },
});
