import type * as Electron from 'electron';

/** The switches of the program's start: `--name` or `--name=value`. */
const switches = new Set(
  process.argv
    .filter((argument) => argument.startsWith('--'))
    .map((argument) => argument.slice(2).split('=')[0]),
);

export const commandLine = {
  appendSwitch: (name: string) => void switches.add(name),
  hasSwitch: (name: string) => switches.has(name),
} satisfies Partial<Electron.CommandLine>;
