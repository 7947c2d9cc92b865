/**
 * Hands values on one at a time. Of those that come while one is on its way only the last is handed on, so the
 * receiver is never flooded and always ends up with the newest. Done when nothing is on its way any more.
 */
export function latestOnly<Value>(handOn: (value: Value) => Promise<void>): (value: Value) => Promise<void> {
  let waiting: { value: Value } | undefined;
  let work: Promise<void> | undefined;

  const handOnAll = async () => {
    while (waiting) {
      const { value } = waiting;
      waiting = undefined;
      await handOn(value).catch(() => undefined); // whoever hands on tells of failures
    }
    work = undefined;
  };

  return (value) => {
    waiting = { value };
    return (work ??= handOnAll());
  };
}
