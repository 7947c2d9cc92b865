/*
 * Sends values through `write` and `read` and compares what arrives with what left. The cases
 * cover plain data, each kind that JSON lacks, and values that must be refused.
 */
import { describe, expect, it } from 'vitest';
import { read, write } from './copy';

const cross = (value: unknown): unknown => read(write(value));

describe('a structured copy', () => {
  const cyclicFree = { id: 7, list: [1, 'two', null, { three: true }] };

  // The list of 40,000 bytes is longer than one step of 32,768, so it is encoded in two pieces
  // that must join without a gap.
  it.each<[string, unknown]>([
    ['plain data', cyclicFree],
    ['absent values', { present: undefined, list: [undefined, 1] }],
    ['numbers that JSON lacks', [NaN, Infinity, -Infinity, 12n]],
    ['dates', { at: new Date(5), never: new Date(NaN) }],
    ['maps and sets', new Map<unknown, unknown>([[{ key: new Date(1) }, new Set([undefined, 'x'])]])],
    [
      'byte lists',
      [new Uint8Array([0, 255, 128]), new Float32Array([1.5, -2]), new Uint8Array(40_000).fill(9)],
    ],
    ['records that look like marks', { $: 'date', value: { $: undefined } }],
    ['expressions', /a+b/gi],
  ])('keeps %s', (_what, value) => {
    // The strict comparison tells an absent field from one that holds undefined, which `toEqual`
    // would let pass.
    expect(cross(value)).toStrictEqual(value);
  });

  it('keeps an error with its name, text and trace', () => {
    const error = new RangeError('too far');
    const copy = cross({ error }) as { error: Error };
    // The copy is a plain `Error` that carries the name `RangeError`, not an instance of that
    // class.
    expect(copy.error).toBeInstanceOf(Error);
    expect(copy.error).toMatchObject({ name: 'RangeError', message: 'too far', stack: error.stack });
  });

  it('takes only the part of a buffer that a list shows', () => {
    // The view starts at byte 1 of a four-byte buffer and is two long; copying the whole buffer
    // would bring 1 and 4 along.
    const part = new Uint8Array([1, 2, 3, 4]).subarray(1, 3);
    expect(cross(part)).toStrictEqual(new Uint8Array([2, 3]));
  });

  it('turns an instance into its own fields', () => {
    class Device {
      id = 3;
      /**
       * An own field, so it must arrive, whereas the getter `name` lives on the prototype and is
       * left behind.
       */
      toJSON = undefined;
      get name(): string {
        return 'headset';
      }
    }
    expect(cross(new Device())).toStrictEqual({ id: 3, toJSON: undefined });
  });

  it.each([() => 1, { inside: { call: () => 1 } }, Symbol('x')])('refuses what has no copy', (value) => {
    expect(() => write(value)).toThrow('could not be cloned');
  });
});
