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
  const running = runProgram(program, ['-NoProfile', '-NonInteractive', '-Command', script], {
    // Whoever was started from a newer PowerShell would have this one load modules that it can't use.
    env: { ...process.env, ...values, PSModulePath: undefined },
    windowsHide: true,
  });
  try {
    return (await running).stdout.trim();
  } catch (error) {
    // The failure's own text would repeat the script.
    throw new Error((error as { stderr?: string }).stderr?.trim() || String(error), { cause: error });
  }
}
