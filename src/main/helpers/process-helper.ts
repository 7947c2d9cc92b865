import { featureSwitch, featureToggles } from './feature-toggles';

/** Command-line flags; a flag is given when one whole argument matches it. */
export const FLAGS = {
  NO_UI: '--noui',
  MINIMIZED: '(/)?minimized',
  DEVELOPER_TOOLS: '(--)?enable-devtools',
} as const;

export const flagExistsInCommandLineArgs = (args: readonly string[], flag: string): boolean => {
  const whole = new RegExp(`^(?:${flag})$`, 'm');
  return args.some((arg) => whole.test(arg));
};

export const flagExists = (flag: string): boolean => flagExistsInCommandLineArgs(process.argv, flag);

const ownSwitches = [...Object.values(FLAGS), ...Object.keys(featureToggles).map(featureSwitch)].join('|');

/** An argument by which a person steers the program; an installer's argument is none. */
export const isOwnSwitch = (arg: string): boolean => flagExistsInCommandLineArgs([arg], ownSwitches);
