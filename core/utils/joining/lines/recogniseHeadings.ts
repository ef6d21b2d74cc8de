import { type Heading, haveMovedOn } from './haveMovedOn';
import { areApart, compareWords, findWords, isWithin, type Words } from './likeness';
import type { Line } from './line';
import { matchAll } from './matchAll';
import { findDepth } from './sections';

/** So much of what stands below it has to be the same. */
const LEAST = 0.2;
const MOST_LINES = 50;

/**
 * Gives headings that have got another name the key of the old one. With a new date or number they are still those above their
 * texts, as in a plan that goes from week to week, unless the old one stands elsewhere.
 */
export function recogniseHeadings(
  from: readonly Line[],
  to: readonly Line[],
  leftOut: string,
): readonly Line[] {
  const [old, own] = [listHeadings(from), listHeadings(to)];
  const [below, ownBelow] = [describeBelow(from, old), describeBelow(to, own)];
  const keys = [old, own].map((headings) => headings.map(({ key }) => key)) as [string[], string[]];
  const compare = (index: number, place: number) => {
    if (old[index]?.depth !== own[place]?.depth) return 0;
    const [words, ownWords] = [below(index), ownBelow(place)];
    const likeness = words.size + ownWords.size === 0 ? 1 : compareWords(words, ownWords);
    const [key, ownKey] = [keys[0][index] ?? '', keys[1][place] ?? ''];
    // Beside a new one with the same below it, the old one can have got a few words more.
    const isSameName = !areApart(key, ownKey) && isWithin(findWords(key), findWords(ownKey));
    // With the same habits below each day, a new one among them would make that day less like itself than the next.
    const isSamePlace = likeness > LEAST && index === place && old.length === own.length;
    return likeness + Number(isSameName) + Number(isSamePlace);
  };
  const matches = haveMovedOn({ lines: from, headings: old }, { lines: to, headings: own }, leftOut)
    ? new Map(own.map((_, place) => [place, place]))
    : matchAll(...keys, compare, { near: LEAST, far: Number.POSITIVE_INFINITY });
  const lines = [...to];
  for (const [place, { at }] of own.entries()) {
    const [line, key] = [to[at], keys[0][matches.get(place) ?? -1]];
    if (line && key !== undefined) lines[at] = { ...line, key };
  }
  return lines;
}

function listHeadings(lines: readonly Line[]): Heading[] {
  return lines.flatMap((line, at) => {
    const depth = line.part === at ? findDepth(line) : undefined;
    return depth === undefined ? [] : [{ at, depth, key: line.key }];
  });
}

function describeBelow(lines: readonly Line[], headings: readonly Heading[]): (index: number) => Words {
  const known: Words[] = [];
  const describe = (index: number) => {
    const { at, depth } = headings[index] as Heading;
    let next = index + 1;
    while ((headings[next]?.depth ?? 0) > depth) next++;
    const end = Math.min(headings[next]?.at ?? lines.length - 1, at + 1 + MOST_LINES);
    const keys = lines.slice(at + 1, end).map(({ key }) => key);
    return new Set([...findWords(keys.join('\n')), ...keys]);
  };
  return (index) => (known[index] ??= describe(index));
}
