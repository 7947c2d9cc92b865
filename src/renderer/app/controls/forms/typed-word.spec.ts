/*
 * Feeds each text key by key into a fresh word, starting at row 0, and checks the row that the
 * last key leads to.
 */
import { TypedWord } from './typed-word';

it.each([
  ['d', 'Deutsch'], // "Dansk" is where it begins
  ['dd', 'Dansk'],
  ['DA', 'Dansk'],
  ['ee', 'English (US)'],
  ['english (us', 'English (US)'],
  ['日', '日本語'],
  ['dx', 'Deutsch'],
  ['e…d', 'Dansk'], // after a while it is another word
])('typing "%s" leads to "%s"', (typed, row) => {
  const labels = ['Dansk', 'Deutsch', 'English (UK)', 'English (US)', '日本語'];
  const word = new TypedWord();
  let timeStamp = 0;
  let reached = 0;
  for (const key of typed) {
    // The "…" is a pause, not a key: the next letter comes 1100 ms after the last.
    timeStamp += key === '…' ? 1000 : 100;
    if (key !== '…') reached = word.add({ key, timeStamp }, labels, reached);
  }
  expect(labels[reached]).toBe(row);
});
