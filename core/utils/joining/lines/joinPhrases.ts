import { compareLists } from '../../../../common/compareLists';
import { findInOrder } from '../findInOrder';
import type { States } from '../states';

/** A word, a date, an address or a number, or else a blank or a sign. */
const PIECE =
  /(?:\d{1,2} )?(?:Jan|Feb|Mar|Apr|May|Jun|Jul|Aug|Sep|Oct|Nov|Dec)[a-z]*\.?(?: \d{1,2}\b)?|\d+(?::\d+)? [ap]m\b|(?:[\p{L}\p{N}]|(?<=[a-z\d])[-'’_./:@](?=[a-z\d]))+|\s+|./giu;
const WORD = /^[\p{L}\p{N}]/u;

/** A stranger's line can be endless. */
const MOST_SIGNS = 50_000;

/** Both changes of one line, unless they touch. */
export function joinPhrases({ base = '', earlier, later }: States<string>): string | undefined {
  if (Math.max(base.length, earlier.length, later.length) > MOST_SIGNS) return undefined;
  const pieces = split(base);
  const changes: Change[] = [];
  for (const change of [earlier, later]
    .flatMap((text) => listChanges(pieces, split(text)))
    .sort((one, other) => one.start - other.start || one.end - other.end)) {
    const last = changes.at(-1);
    if (!last || areApart(last, change)) changes.push(change);
    else {
      const larger = findLarger(last, change);
      if (!larger) return undefined;
      changes[changes.length - 1] = larger;
    }
  }
  let next = 0;
  const joined = changes.flatMap(({ start, end, content }) => {
    const kept = pieces.slice(next, start);
    next = end;
    return kept.concat(content);
  });
  return joined.concat(pieces.slice(next)).join('');
}

/** Pieces in place of others. */
interface Change {
  readonly start: number;
  readonly end: number;
  readonly content: readonly string[];
}

function listChanges(from: readonly string[], to: readonly string[]): Change[] {
  return compareLists(from, to).map(({ start, end, newStart, newEnd }) => ({
    start,
    end,
    content: to.slice(newStart, newEnd),
  }));
}

function split(text: string): string[] {
  return text.match(PIECE) ?? [];
}

function areApart(first: Change, second: Change): boolean {
  if (first.end !== second.start) return first.end < second.start;
  // What begins with a sign can follow the other's new word.
  const [above, below] = [first.content.at(-1), second.content[0]];
  const isOneWord = above && below && WORD.test(above) && WORD.test(below);
  return Boolean(above && below) && !isOneWord && second.end > first.start;
}

/** Of two changes at one place, the one that holds the other. */
function findLarger(first: Change, second: Change): Change | undefined {
  if (first.start !== second.start || first.end !== second.end) return undefined;
  if (findInOrder(first.content, second.content)) return second;
  return findInOrder(second.content, first.content) && first;
}
