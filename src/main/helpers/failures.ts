// Services fail with errors, the device SDK with records {code, message}, and some operations with a bare text.

/** The device SDK's code; none for a failure that didn't come from a device. */
export const codeOf = (failure: unknown): number | undefined =>
  (failure as { code?: number } | null | undefined)?.code;

/** What went wrong, in words; none when the failure has none. */
export const messageOf = (failure: unknown): string | undefined =>
  typeof failure === 'string' ? failure : (failure as Partial<Error> | null | undefined)?.message;

/** All of it, to be put into a line of text. */
export function textOf(failure: unknown): string {
  if (failure instanceof Error || typeof failure !== 'object' || failure === null) return String(failure);
  return JSON.stringify(failure);
}
