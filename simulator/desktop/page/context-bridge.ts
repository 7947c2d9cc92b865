import type * as Electron from 'electron';

type Callable = (...args: unknown[]) => unknown;

/**
 * Hands the page what the preload script exposes, as Electron does between two worlds: the page can't change it, and
 * a function that crosses is a new one each time. Code that relies on its being the same one fails here too.
 */
export class ContextBridge implements Pick<
  Electron.ContextBridge,
  'exposeInMainWorld' | 'executeInMainWorld'
> {
  exposeInMainWorld(key: string, api: unknown): void {
    if (key in window)
      throw new Error('Cannot bind an API on top of an existing property on the window object');
    Object.defineProperty(window, key, { value: exposed(api), enumerable: true });
  }

  executeInMainWorld({ func, args = [] }: Electron.ExecutionScript): unknown {
    return crossing((func as Callable)(...args.map(crossing)));
  }
}

function exposed(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return crossing(value);
  if (Array.isArray(value)) return Object.freeze(value.map(exposed));
  return Object.freeze(Object.fromEntries(Object.entries(value).map(([key, part]) => [key, exposed(part)])));
}

const originals = new WeakMap<object, unknown>();

/** Data crosses as it is: whatever goes further is copied by the channels. A function that comes back is itself again. */
function crossing(value: unknown): unknown {
  if (typeof value !== 'function') return value;
  const original = originals.get(value);
  if (original) return original;
  const wrapper = (...args: unknown[]) => crossing((value as Callable)(...args.map(crossing)));
  originals.set(wrapper, value);
  return wrapper;
}
