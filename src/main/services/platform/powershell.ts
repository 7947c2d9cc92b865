import { join } from 'node:path';
import { runProgram } from '../../helpers/run-program';

/**
 * Runs a script on Windows and answers what it says. Values travel outside the script, as environment variables, so
 * nothing in them can be taken for a command.
 */
export async function powershell(script: string, values: Record<string, string>): Promise<string> {
  const program = join(
    process.env['SystemRoot'] ?? 'C:\\Windows',
    'System32\\WindowsPowerShell\\v1.0\\powershell.exe',
  );
  const { stdout } = await runProgram(program, ['-NoProfile', '-NonInteractive', '-Command', script], {
    env: { ...process.env, ...values },
    windowsHide: true,
  });
  return stdout.trim();
}
