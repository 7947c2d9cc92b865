/** How long a test waits for something to come true. */
export const WAIT_MS = 20_000;

/** For Vitest. A busy machine may take its time: these only tell how long a broken test waits. */
export const limits = {
  testTimeout: 60_000,
  hookTimeout: 60_000,
  expect: { poll: { timeout: WAIT_MS } },
};
