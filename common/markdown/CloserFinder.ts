/** Finds closing marks in a text. Openers that nobody closes, or all by one mark far away, don't read on to it one by one. */
export class CloserFinder {
  /** From here up to the closer, or to the end of the text without one, there is no other. */
  private searchedFrom = Number.POSITIVE_INFINITY;
  private closer: RegExpExecArray | null = null;

  /** The pattern is a global one. */
  constructor(
    private readonly text: string,
    private readonly pattern: RegExp,
  ) {}

  /** The next one, at the position or behind it. */
  find(from: number): RegExpExecArray | null {
    const isKnown = from >= this.searchedFrom && from <= (this.closer?.index ?? this.text.length);
    if (!isKnown) {
      this.pattern.lastIndex = from;
      this.searchedFrom = from;
      this.closer = this.pattern.exec(this.text);
    }
    return this.closer;
  }
}
