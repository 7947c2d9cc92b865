import * as v from 'valibot';

/** What is no list counts as empty, and the entries of one that make no sense are left out: anybody may edit the file. */
export const storedList = <Entry>(stored: unknown, entry: v.GenericSchema): Entry[] =>
  Array.isArray(stored) ? (stored.filter((one) => v.is(entry, one)) as Entry[]) : [];
