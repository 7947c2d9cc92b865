/** Letters that follow each other this quickly belong to one word. */
const WORD_MS = 1000;

type Key = Pick<KeyboardEvent, 'key' | 'timeStamp'>;

/** What users type on an open list, to reach the row that begins with it. */
export class TypedWord {
  private text = '';
  private lastAt = -Infinity;

  /** A space belongs to the word then. */
  isGoingOn({ timeStamp }: Pick<Key, 'timeStamp'>): boolean {
    return timeStamp - this.lastAt < WORD_MS;
  }

  /**
   * Where the letter leads from the row that has been reached, which stays if none begins like this. The same letter
   * again leads on to the next row.
   */
  add(letter: Key, labels: readonly string[], reached: number): number {
    this.text = (this.isGoingOn(letter) ? this.text : '') + letter.key.toLowerCase();
    this.lastAt = letter.timeStamp;
    const isOneLetter = [...this.text].every((one) => one === this.text[0]);
    const beginning = isOneLetter ? this.text[0] : this.text;
    const first = isOneLetter ? reached + 1 : reached;
    const rows = [...labels.keys()];
    const inTurn = [...rows.slice(first), ...rows.slice(0, first)];
    return inTurn.find((row) => labels[row].toLowerCase().startsWith(beginning)) ?? reached;
  }
}
