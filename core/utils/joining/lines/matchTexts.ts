import { compareWords, findWords, holdsWords, isDate, type Words } from './likeness';
import type { Line } from './line';
import { findInside, listParts, type Part } from './listParts';
import { type Compare, LIKENESS, Matches, matchAll, matchElsewhere } from './matchAll';
import { isRuler, readCells } from './rows';

/** For each line the one of the old text that it was: first by its part, then in there, and then among those left over. */
export function matchTexts(from: readonly Line[], to: readonly Line[]): Matches {
  const matches = new Matches();
  const [old, own] = [listParts(from), listParts(to)];
  const [names, ownNames] = [old.map(({ name }) => name), own.map(({ name }) => name)];
  const parts = matchAll(names, ownNames, compareParts(old, own), { near: 0.2, far: 0.5 });
  for (const [index, part] of own.entries()) {
    const match = old[parts.get(index) ?? -1];
    if (match) matchWithin(match, part, matches);
  }
  // A day that is gone and a new one have the same habits, which nobody has moved.
  const isMovable = (isMatched: boolean, { head }: Part) => isMatched || !isDate(head);
  const lines = listFree(old, (line) => !matches.isTaken(line));
  const places = listFree(own, (place) => matches.get(place) === undefined);
  const movable = listFree(
    old.filter((part, index) => isMovable(parts.isTaken(index), part)),
    (line) => !matches.isTaken(line),
  );
  const movablePlaces = listFree(
    own.filter((part, index) => isMovable(parts.get(index) !== undefined, part)),
    (place) => matches.get(place) === undefined,
  );
  const [keys, ownKeys] = [from, to].map((texts) => texts.map(({ key }) => key)) as [string[], string[]];
  const compare = compareKeys(keys, ownKeys);
  matchElsewhere(keys, ownKeys, { lines: movable, places }, compare, matches);
  matchElsewhere(keys, ownKeys, { lines, places: movablePlaces }, compare, matches);
  return matches;
}

/** Lines that can go from one part to another, as rows can, but not the headings of a table. */
function listFree(parts: readonly Part[], isFree: (index: number) => boolean): number[] {
  const open = parts.filter(({ kind }) => kind === '' || kind === '|');
  return open.flatMap((part) => part.lines.slice(findInside(part)[0]).filter(isFree));
}

const MOST_LINES = 100;

function compareParts(old: readonly Part[], own: readonly Part[]): Compare {
  const describe = (parts: readonly Part[]) =>
    remember((index) => {
      const part = parts[index] as Part;
      const keys = part.keys.slice(...findInside(part)).slice(0, MOST_LINES);
      return new Set([...findWords(keys.join('\n')), ...(keys.length > 1 ? keys : [])]);
    });
  const [oldWords, ownWords] = [describe(old), describe(own)];
  return (line, place) => {
    const [one, other] = [old[line] as Part, own[place] as Part];
    // Many have the same list for each day.
    const isOtherDay = one.head !== other.head && isDate(one.head) && isDate(other.head);
    if (one.kind !== other.kind || isOtherDay) return 0;
    // A list stays below its line, whatever becomes of its words.
    const likeness = one.isList && one.head ? compareLine(findWords(one.head), findWords(other.head)) : 0;
    return compareLine(oldWords(line), ownWords(place)) + (likeness > LIKENESS.near ? likeness : 0);
  };
}

function matchWithin(old: Part, own: Part, matches: Matches): void {
  const add = (at: number, line: number) => matches.add(own.lines.at(at) ?? -1, old.lines.at(line) ?? -1);
  if (old.name === own.name) {
    for (const at of own.lines.keys()) add(at, at);
    return;
  }
  const within = matchKeys(old.keys, own.keys);
  const [first, end] = findInside(own);
  const isAnother = !own.keys.slice(first, end).some((_, at) => within.get(first + at) !== undefined);
  if (own.kind !== '' && isAnother) return;
  if (own.kind.length > 1) for (const at of [0, -1]) add(at, at);
  for (const at of own.lines.keys()) {
    const match = within.get(at);
    if (match !== undefined) add(at, match);
  }
}

export function matchKeys(from: readonly string[], to: readonly string[]): Matches {
  return matchAll(from, to, compareKeys(from, to));
}

function compareKeys(from: readonly string[], to: readonly string[]): Compare {
  const [old, own] = [from, to].map((keys) => remember((index) => findWords(keys[index] ?? '')));
  return (line, place) => {
    const [cells, ownCells] = [readCells(from[line] ?? ''), readCells(to[place] ?? '')];
    const isSameRow =
      cells && ownCells && (cells[0] ? cells[0] === ownCells[0] : isRuler(cells) && isRuler(ownCells));
    return isSameRow ? 1 : compareLine(old?.(line) as Words, own?.(place) as Words);
  };
}

/** What holds all words of a line is still that line. */
const SAME = 0.6;

function compareLine(line: Words, other: Words): number {
  return Math.max(compareWords(line, other), holdsWords(other, line) ? SAME : 0);
}

function remember<Value>(find: (index: number) => Value): (index: number) => Value {
  const known: Value[] = [];
  return (index) => (known[index] ??= find(index));
}
