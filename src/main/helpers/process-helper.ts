/** Command-line flags; a flag is given when one whole argument matches it. */
export const FLAGS = {
  NO_UI: '--noui',
  MINIMIZED: '(/)?minimized',
} as const;

export const flagExistsInCommandLineArgs = (args: readonly string[], flag: string): boolean => {
  const whole = new RegExp(`^(?:${flag})$`, 'm');
  return args.some((arg) => whole.test(arg));
};

export const flagExists = (flag: string): boolean => flagExistsInCommandLineArgs(process.argv, flag);
