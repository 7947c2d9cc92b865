/** A camera that has no such value answers nothing. */
export function known<Value>(value: Value | null | undefined): Value {
  if (value === null || value === undefined) throw new Error('The camera gives no value');
  return value;
}
