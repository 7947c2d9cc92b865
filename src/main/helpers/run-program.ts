import { execFile } from 'node:child_process';
import { promisify } from 'node:util';

/** Runs a program to its end, without a shell: whatever stands in an argument is no command. */
export const runProgram = promisify(execFile);
