/*
 * Runs `DiagnosticsRequest` against small hand-made services, with a save dialog that fails once,
 * and starts it twice on the same instance.
 */
import { expect, it, vi } from 'vitest';
import { DiagnosticsRequest } from './diagnostics-request';

it('tells why there is no report, and lets the user try again', async () => {
  // Only the first call rejects. The second falls back to the function given to `vi.fn` and yields
  // "report.zip", the value expected from the second start.
  const showSaveDialogZip = vi.fn(async () => 'report.zip').mockRejectedValueOnce(new Error('No dialog'));
  const request = new DiagnosticsRequest({
    appConfiguration: { defaultDiagnosticsOutputFileName: 'report.zip' },
    diagnostics: { generateDiagnosticsReport: async () => undefined },
    dialogs: { showSaveDialogZip },
    windows: {
      queryWindowsOfType: () => ({ first: { browser: {} } }) as never,
      setCriticalState: () => undefined,
    },
  });
  await expect(request.start()).rejects.toThrow('No dialog');
  expect(await request.start()).toBe('report.zip');
});
