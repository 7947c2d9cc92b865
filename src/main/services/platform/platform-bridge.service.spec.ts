/*
 * Checks the list of permitted environment variables with stubbed values, which are taken back
 * after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { PlatformBridgeService } from './platform-bridge.service';

afterEach(() => vi.unstubAllEnvs());

it('tells pages the variables that they may know, and no other', () => {
  const warn = vi.fn();
  const platform = new PlatformBridgeService({ warn });
  vi.stubEnv('APPDATA', 'here');
  // Permitted but not set, which gives undefined and no error.
  vi.stubEnv('ALLUSERSPROFILE', undefined);
  expect(platform.getEnvironmentVariable('APPDATA')).toBe('here');
  expect(platform.getEnvironmentVariable('ALLUSERSPROFILE')).toBeUndefined();
  // Names must match exactly, in case too; `constructor` would be found on a plain object, but not
  // in a set.
  for (const name of ['appdata', 'PATH', 'constructor'])
    expect(() => platform.getEnvironmentVariable(name)).toThrow(
      `Access to environment variable "${name}" is not permitted.`,
    );
  expect(warn).toHaveBeenCalledTimes(3);
});
