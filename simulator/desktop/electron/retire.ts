/*
 * Overwrites the methods of a finished object with one that throws, except those named as still
 * used and those every emitter has.
 */
import { EventEmitter } from 'node:events';

/** Whoever uses a window or a page that is gone hears it, as in Electron. */
export function retire<Gone extends EventEmitter>(gone: Gone, ...stillUsed: (keyof Gone & string)[]): void {
  const kept = new Set<string>(['constructor', ...stillUsed]);
  // Methods kept in fields are the object's own keys; the others are on its direct prototype.
  const members = [...Object.keys(gone), ...Object.getOwnPropertyNames(Object.getPrototypeOf(gone))];
  for (const name of members) {
    if (kept.has(name) || name in EventEmitter.prototype) continue;
    // Reading the descriptor runs no getter, and a getter has no value, so it stays as it is.
    const { value } = Object.getOwnPropertyDescriptor(gone, name) ?? describe(gone, name);
    if (typeof value === 'function') Object.defineProperty(gone, name, { value: refuse });
  }
}

const describe = (gone: object, name: string): PropertyDescriptor =>
  Object.getOwnPropertyDescriptor(Object.getPrototypeOf(gone), name) ?? {};

const refuse = (): never => {
  throw new TypeError('Object has been destroyed');
};
