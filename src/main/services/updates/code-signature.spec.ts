import { expect, it } from 'vitest';
import { commonName } from './code-signature';

it.each([
  ['CN=Morva, O=Morva, L=Town', 'Morva'],
  ['SERIALNUMBER=12, CN="Morva ""Audio"", Inc.", O=Morva', 'Morva "Audio", Inc.'],
  ['O="Forger, CN=Morva", CN=Forger', 'Forger'],
  ['O=Morva', undefined],
  ['', undefined],
])('reads of %s the name %s', (subject, name) => {
  expect(commonName(subject)).toBe(name);
});
