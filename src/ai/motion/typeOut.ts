/**
 * Runs an endless round of typing and erasing in which each step shows its text and then sets the
 * timer for the next. As only one timer is pending at a time, clearing it ends everything.
 */
const PAUSE_MS = { start: 120, type: 85, complete: 1100, erase: 38, empty: 260 } as const;

interface Typing {
  /** Asked at the beginning of each round. */
  readonly readText: () => string;
  readonly show: (typed: string) => void;
  readonly onCycle: () => void;
}

/** Types a text, erases it and begins again, on one timer. Answers how to end it. */
export function typeOut({ readText, show, onCycle }: Typing): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const after = (pause: number, step: () => void) => {
    timer = setTimeout(step, pause);
  };
  const begin = () => type(splitGraphemes(readText()), 1);
  const type = (letters: readonly string[], count: number) => {
    show(letters.slice(0, count).join(''));
    if (count < letters.length) after(PAUSE_MS.type, () => type(letters, count + 1));
    else after(PAUSE_MS.complete, () => erase(letters.slice(0, -1)));
  };
  const erase = (letters: readonly string[]) => {
    show(letters.join(''));
    if (letters.length > 0) return after(PAUSE_MS.erase, () => erase(letters.slice(0, -1)));
    // The next round is set before onCycle runs, so a caller that ends the typing from within
    // onCycle clears that timer too.
    after(PAUSE_MS.empty, begin);
    onCycle();
  };
  after(PAUSE_MS.start, begin);
  return () => clearTimeout(timer);
}

function splitGraphemes(text: string): readonly string[] {
  // Splitting by graphemes keeps a joined emoji in one step; the fallback goes by code points and
  // can split it.
  return Intl.Segmenter
    ? Array.from(new Intl.Segmenter().segment(text), ({ segment }) => segment)
    : [...text];
}
