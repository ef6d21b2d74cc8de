import { areApart, compareWords, findWords, type Words } from './likeness';
import type { Line } from './line';
import { findInside, listParts, type Part } from './listParts';
import { type Compare, LIKENESS, Matches, matchAll, matchElsewhere } from './matchAll';
import { isRuler, readCells } from './rows';

/** For each line the one of the old text that it was: first by its part, then in there, and then among those left over. */
export function matchTexts(from: readonly Line[], to: readonly Line[]): Matches {
  const matches = new Matches();
  // Both end.
  matches.add(to.length - 1, from.length - 1);
  const [old, own] = [listParts(from), listParts(to)];
  const [names, ownNames] = [old.map(({ name }) => name), own.map(({ name }) => name)];
  const parts = matchAll(names, ownNames, compareParts(old, own), { near: 0.2, far: 0.5 });
  for (const [index, part] of own.entries()) {
    const match = old[parts.get(index) ?? -1];
    if (match) matchWithin(match, part, matches);
  }
  matchFilled(from, to, matches);
  const isKnown = (place: number) => matches.get(place) !== undefined;
  const [lines, places] = [
    listFree(old, (line) => !matches.isTaken(line)),
    listFree(own, (place) => !isKnown(place)),
  ];
  // A list that is gone with its heading and a new one can say the same, and nobody has moved it.
  const kept = old.filter(({ head, above }, part) => !head || parts.isTaken(part) || matches.isTaken(above));
  const ownKept = own.filter(
    ({ head, above }, part) => !head || parts.get(part) !== undefined || isKnown(above),
  );
  const [keys, ownKeys] = [from, to].map((texts) => texts.map(({ key }) => key)) as [string[], string[]];
  const compare = compareKeys(keys, ownKeys);
  for (const free of [
    { lines: listFree(kept, (line) => !matches.isTaken(line)), places },
    { lines, places: listFree(ownKept, (place) => !isKnown(place)) },
  ])
    matchElsewhere(keys, ownKeys, free, compare, matches);
  return matches;
}

/** Where no line has come or gone, an empty item is the same one once something is written in it. */
function matchFilled(from: readonly Line[], to: readonly Line[], matches: Matches): void {
  let [lastPlace, lastLine] = [-1, -1];
  for (const place of to.keys()) {
    const line = matches.get(place);
    if (line === undefined) continue;
    const isAsLong = line - lastLine === place - lastPlace;
    for (let back = place - lastPlace - 1; isAsLong && back > 0; back--) {
      const [old, own] = [from[line - back]?.content, to[place - back]?.content];
      if (old?.words === '' && old.marker !== '' && old.marker.trimEnd() === own?.marker.trimEnd())
        matches.add(place - back, line - back);
    }
    [lastPlace, lastLine] = [place, line];
  }
}

/** Lines that can go from one part to another, as rows can, but not the headings of a table. */
function listFree(parts: readonly Part[], isFree: (index: number) => boolean): number[] {
  const open = parts.filter(({ kind }) => kind.length < 2);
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
    if (one.kind !== other.kind) return 0;
    const likeness = compareWords(oldWords(line), ownWords(place));
    if (one.section !== other.section) {
      if (likeness === 0 || areApart(one.section, other.section)) return 0;
      return (likeness * (1 + compareWords(findWords(one.section), findWords(other.section)))) / 2;
    }
    if (!one.head || !other.head) return likeness;
    const isApart = areApart(one.head, other.head);
    // A list stays below its line, whatever becomes of its words, and many have the same one for each day.
    if (!isApart && compareWords(findWords(one.head), findWords(other.head)) > LIKENESS.near)
      return likeness + Number(one.isList && other.isList);
    // Another line can have come between a heading and its list.
    if (one.section !== '') return likeness;
    return isApart ? 0 : likeness / 2;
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
    return isSameRow ? 1 : compareWords(old?.(line) as Words, own?.(place) as Words);
  };
}

function remember<Value>(find: (index: number) => Value): (index: number) => Value {
  const known: Value[] = [];
  return (index) => (known[index] ??= find(index));
}
