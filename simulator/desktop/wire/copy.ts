/**
 * Values cross between a page and the service process as structured copies, as they do in Electron: dates, absent
 * values, byte lists, maps, sets and errors arrive as what they were; functions are refused. Nearly every message
 * is plain data, so it travels as plain JSON and only what JSON lacks is written as `{ $: kind, value }`.
 */
type Bytes = ArrayBuffer | ArrayBufferView;

interface Special {
  readonly $: string;
  readonly value?: unknown;
}

const marked = '~';

/** Set while a value is packed when it needs marks; spares the reader of plain messages a second walk. */
let marks = 0;

export function write(value: unknown): string {
  marks = 0;
  const packed = pack(value);
  return marks ? marked + JSON.stringify(packed) : JSON.stringify(packed);
}

export function read(text: string): unknown {
  return text.startsWith(marked) ? unpack(JSON.parse(text.slice(1))) : JSON.parse(text);
}

function special(kind: string, value?: unknown): Special {
  marks++;
  return { $: kind, value };
}

function pack(value: unknown): unknown {
  switch (typeof value) {
    case 'string':
    case 'boolean':
      return value;
    case 'number':
      return Number.isFinite(value) ? value : special('number', String(value));
    case 'undefined':
      return special('undefined');
    case 'bigint':
      return special('bigint', String(value));
    case 'object':
      return value === null ? null : packObject(value);
    default:
      throw new Error('An object could not be cloned.');
  }
}

function packObject(value: object): unknown {
  if (Array.isArray(value)) return packList(value);
  const prototype = Object.getPrototypeOf(value);
  if (prototype === Object.prototype || prototype === null) return packRecord(value);
  if (value instanceof Date) return special('date', value.getTime());
  if (value instanceof Map) return special('map', packList([...value].flat()));
  if (value instanceof Set) return special('set', packList([...value]));
  if (value instanceof Error) return special('error', [value.name, value.message, value.stack]);
  if (value instanceof RegExp) return special('regexp', [value.source, value.flags]);
  if (value instanceof ArrayBuffer || ArrayBuffer.isView(value)) return packBytes(value);
  return packRecord({ ...value }); // an instance arrives as its own fields
}

/** The list itself when all of it is plain, else a copy with marks. */
function packList(list: readonly unknown[]): readonly unknown[] {
  let copy: unknown[] | undefined;
  for (let index = 0; index < list.length; index++) {
    const packed = pack(list[index]);
    if (packed !== list[index]) copy ??= list.slice();
    if (copy) copy[index] = packed;
  }
  return copy ?? list;
}

function packRecord(record: object): unknown {
  const fields = record as Record<string, unknown>;
  let copy: Record<string, unknown> | undefined;
  for (const key of Object.keys(fields)) {
    const packed = pack(fields[key]);
    if (packed === fields[key]) continue;
    copy ??= { ...fields };
    copy[key] = packed;
  }
  return '$' in fields ? special('record', copy ?? fields) : (copy ?? fields);
}

type List = new (buffer: ArrayBuffer) => ArrayBufferView;

const lists: Record<string, List> = {
  Int8Array,
  Uint8Array,
  Uint8ClampedArray,
  Int16Array,
  Uint16Array,
  Int32Array,
  Uint32Array,
  Float32Array,
  Float64Array,
  DataView,
};

function packBytes(bytes: Bytes): Special {
  const view =
    bytes instanceof ArrayBuffer
      ? new Uint8Array(bytes)
      : new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const kind = Object.entries(lists).find(([, list]) => bytes instanceof list)?.[0] ?? 'ArrayBuffer';
  const pieces: string[] = [];
  const step = 0x8000; // more arguments than this overflow the stack
  for (let at = 0; at < view.length; at += step) {
    pieces.push(String.fromCharCode(...view.subarray(at, at + step)));
  }
  return special('bytes', [kind, btoa(pieces.join(''))]);
}

function unpackBytes([kind, text]: [string, string]): Bytes {
  const { buffer } = Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
  return kind in lists ? new lists[kind](buffer) : buffer;
}

function unpackError([name, message, stack]: [string, string, string | undefined]): Error {
  const error = new Error(message);
  return Object.defineProperties(error, {
    name: { value: name, writable: true, configurable: true },
    stack: { value: stack, writable: true, configurable: true },
  });
}

const readers: Record<string, (value: never) => unknown> = {
  undefined: () => undefined,
  number: Number,
  bigint: BigInt,
  date: (time: number | null) => new Date(time ?? NaN),
  set: (items: unknown[]) => new Set(unpackInside(items) as unknown[]),
  map: (items: unknown[]) => {
    const flat = unpackInside(items) as unknown[];
    return new Map(flat.flatMap((key, index) => (index % 2 ? [] : [[key, flat[index + 1]]])));
  },
  record: (fields: object) => unpackInside(fields),
  error: unpackError,
  regexp: ([source, flags]: [string, string]) => new RegExp(source, flags),
  bytes: unpackBytes,
};

function unpack(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (!('$' in value)) return unpackInside(value);
  const { $: kind, value: inner } = value as Special;
  return readers[kind](inner as never);
}

/** In place: the value was just parsed and nobody else has it. */
function unpackInside(value: object): object {
  const fields = value as Record<string, unknown>;
  for (const key of Object.keys(fields)) fields[key] = unpack(fields[key]);
  return fields;
}
