const watchers = new Set<() => void>();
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

export function onRedraw(watcher: () => void): () => void {
  watchers.add(watcher);
  return () => watchers.delete(watcher);
}
