import type { ToDesktop } from '../scene';

type Watcher = (message?: ToDesktop) => void;

const watchers = new Set<Watcher>();
let pending = false;

/** Several changes in one turn make one new picture. */
export function redraw(): void {
  if (pending) return;
  pending = true;
  setImmediate(() => {
    pending = false;
    for (const watcher of watchers) watcher();
  });
}

/** Something that happens on the desktop rather than lies there. */
export function onceOnDesktop(message: ToDesktop): void {
  for (const watcher of watchers) watcher(message);
}

export function onRedraw(watcher: Watcher): () => void {
  watchers.add(watcher);
  return () => watchers.delete(watcher);
}
