import { findEdit } from '../../markdown/paste/place';

const LENGTHS = [64, 24, 8];
/** How many characters before and behind a position are to tell it from all others, the surest first. */
const SURROUNDINGS = [
  ...LENGTHS.map((length) => ({ back: length, on: length })),
  ...LENGTHS.flatMap((length) => [
    { back: length, on: 0 },
    { back: 0, on: length },
  ]),
];

/** Finds a position again in a text that somebody else has changed, perhaps both before it and behind it. */
export function followPosition(position: number, before: string, after: string): number {
  const { from, to, growth } = findEdit(before, after);
  if (position <= from) return position;
  if (position >= to) return position + growth;

  const end = to + growth;
  for (const { back, on } of SURROUNDINGS) {
    const start = Math.max(0, position - back);
    const found = findNearest(after, before.slice(start, position + on), start);
    const moved = found + position - start;
    if (found >= 0 && from <= moved && moved <= end) return moved;
  }
  return Math.min(position, end);
}

function findNearest(text: string, words: string, position: number): number {
  const earlier = text.lastIndexOf(words, position);
  const later = text.indexOf(words, position);
  if (earlier < 0 || later < 0) return Math.max(earlier, later);
  return position - earlier < later - position ? earlier : later;
}
