/**
 * Hands values on one at a time. Of those that come while one is on its way only the last is handed on, so the
 * receiver is never flooded and always ends up with the newest.
 */
export function latestOnly<Value>(handOn: (value: Value) => Promise<void>): (value: Value) => void {
  let waiting: { value: Value } | undefined;
  let isBusy = false;

  const work = async () => {
    isBusy = true;
    while (waiting) {
      const { value } = waiting;
      waiting = undefined;
      await handOn(value).catch(() => undefined); // whoever hands on tells of failures
    }
    isBusy = false;
  };

  return (value) => {
    waiting = { value };
    if (!isBusy) void work();
  };
}
