export interface RecordedCall {
  readonly call: string;
  readonly args: readonly unknown[];
}

const kept = 500;
const calls: RecordedCall[] = [];

/** Keeps what the program asked of the shell and a page can't show, so that a test can read it. */
export function record(call: string, ...args: unknown[]): void {
  calls.push({ call, args });
  if (calls.length > kept) calls.shift();
}

export const recorded = (call?: string): RecordedCall[] =>
  call ? calls.filter((one) => one.call === call) : [...calls];

/** An object whose operations do nothing but leave their record: `recorder('dock', 'bounce', 'setBadge')`. */
export const recorder = <Name extends string>(
  owner: string,
  ...names: Name[]
): Record<Name, (...args: unknown[]) => void> =>
  Object.fromEntries(
    names.map((name) => [name, (...args: unknown[]) => record(`${owner}.${name}`, ...args)]),
  ) as Record<Name, (...args: unknown[]) => void>;
