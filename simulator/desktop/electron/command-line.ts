import type * as Electron from 'electron';

/** The switches of the program's start, `--name` or `--name=value`, and those that the program adds. */
const switches = new Map(
  process.argv
    .filter((argument) => argument.startsWith('--'))
    .map((argument) => {
      const [name, ...value] = argument.slice(2).split('=');
      return [name, value.join('=')] as const;
    }),
);

export const commandLine = {
  appendSwitch: (name, value = '') => void switches.set(name, value),
  appendArgument: () => undefined,
  getSwitchValue: (name) => switches.get(name) ?? '',
  hasSwitch: (name) => switches.has(name),
  removeSwitch: (name) => void switches.delete(name),
} satisfies Electron.CommandLine;
