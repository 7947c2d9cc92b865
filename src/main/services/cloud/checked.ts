import * as v from 'valibot';

/** What a server sent, if it is of the form. The failure names the wrong place and not what stood there: logs keep it. */
export function checked<Schema extends v.GenericSchema>(
  schema: Schema,
  answer: unknown,
  what: string,
): v.InferOutput<Schema> {
  const result = v.safeParse(schema, answer);
  if (result.success) return result.output;
  throw new Error(`${what} can't be understood: ${v.getDotPath(result.issues[0]) ?? 'it is something else'}`);
}
