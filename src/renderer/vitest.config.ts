import { defineConfig } from 'vitest/config';

// What Angular's own test builder doesn't set.
export default defineConfig({ test: { retry: process.env['CI'] ? 2 : 0 } });
