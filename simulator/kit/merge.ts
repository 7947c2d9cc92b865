import { isDeepStrictEqual } from 'node:util';

export type Changes<T> = T extends readonly unknown[] ? T : { [Key in keyof T]?: Changes<T[Key]> };

type Fields = Record<string, unknown>;

/** What the changes name replaces what was there; records are merged field by field. */
export function merge<T extends object>(original: T, changes: Changes<NoInfer<T>>): T {
  const merged: Fields = { ...(original as Fields) };
  for (const [key, value] of Object.entries(changes as Fields)) {
    const before = merged[key];
    merged[key] = isRecord(before) && isRecord(value) ? merge(before, value as Changes<Fields>) : value;
  }
  return merged as T;
}

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** What `merge` needs to make the one out of the other. */
export function difference<T extends object>(original: T, now: T): Changes<T> {
  const changes: Fields = {};
  for (const [key, value] of Object.entries(now)) {
    const before = (original as Fields)[key];
    if (isDeepStrictEqual(value, before)) continue;
    changes[key] = isRecord(before) && isRecord(value) ? difference(before, value) : value;
  }
  return changes as Changes<T>;
}
