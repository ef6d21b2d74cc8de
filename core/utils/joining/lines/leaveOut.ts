import { compareLists, type Difference } from '../../../../common/compareLists';
import { mapStates, type States } from '../states';
import type { Line } from './line';
import { readValue } from './numbers';
import { beginsSection, describeKind } from './parts';
import { readLines } from './readLines';

type Three = Required<States<string>>;

interface Shortened {
  readonly texts: Three;
  readonly leftOut: string;
  readonly putBack: (joined: string) => string;
}

/** Lines of the old text, the last one included. */
interface Stretch {
  readonly first: number;
  readonly last: number;
}

/** What stands near a change tells where it belongs. */
const SURROUNDINGS = 3;
/** Fewer lines are joined as fast as they are left out. */
const FEWEST = 4;
/** Parts the line that stands for others from their number. */
const MARK = '\0';

/** Of a long text, most is as it was on both sides and needs no joining. The first line of each such stretch stands for it. */
export function leaveOut(texts: Three): Shortened {
  const asTheyAre = { texts, leftOut: '', putBack: (joined: string) => joined };
  if (Object.values(texts).some((text) => text.includes(MARK))) return asTheyAre;
  const lines = mapStates(texts, (text) => text.split('\n'));
  const differences = mapStates(lines, (own) => compareLists(lines.base, own));
  const isNear = new Uint8Array(lines.base.length);
  for (const { start, end } of [...differences.earlier, ...differences.later])
    isNear.fill(1, Math.max(0, start - SURROUNDINGS), end + SURROUNDINGS);
  const stretches = isNear.includes(0) ? listUntouched(texts.base, isNear) : [];
  if (stretches.length === 0) return asTheyAre;
  const shorten = (side: keyof Three) => cut(lines[side], differences[side], stretches);
  return {
    texts: { base: shorten('base'), earlier: shorten('earlier'), later: shorten('later') },
    leftOut: stretches.map(({ first, last }) => lines.base.slice(first, last + 1).join('\n')).join('\n'),
    putBack: (joined) =>
      joined.replace(/[^\n]*\0(\d+)/g, (_, index) => {
        const { first, last } = stretches[Number(index)] as Stretch;
        return lines.base.slice(first, last + 1).join('\n');
      }),
  };
}

/** What a line says that may stand for others. */
export function readMarked(words: string): string {
  return words.split(MARK, 1)[0] ?? '';
}

/** Each ends above a heading, or with a line of the same kind as its first, so that nothing around it changes. */
function listUntouched(base: string, isNear: Uint8Array): Stretch[] {
  const stretches: Stretch[] = [];
  const add = (first: number, last: number) => {
    if (first >= 0 && last - first >= FEWEST) stretches.push({ first, last });
  };
  const lines = listRows(base);
  keepCounted(lines, isNear);
  let [start, end, first, last] = [-1, -1, -1, -1];
  let kind = '';
  let above = -1;
  for (const { row, line } of lines) {
    if (isNear[row] !== 0) {
      add(start, end);
      add(first, last);
      [start, end, first, last] = [-1, -1, -1, -1];
    } else if (line.isFenced || line.parent) {
      // Goes with what stands above it.
    } else if (beginsSection(line)) {
      if (start < 0) start = first;
      if (start >= 0) end = above;
      [first, last] = [-1, -1];
    } else if (/^(?:text|[-*+])$/.test(describeKind(line))) {
      if (first < 0) [first, kind] = [row, describeKind(line)];
      if (describeKind(line) === kind) last = row;
    }
    above = row;
  }
  return stretches;
}

interface Row {
  readonly row: number;
  readonly line: Line;
}

function listRows(text: string): Row[] {
  let row = -1;
  return readLines(text).map((line) => {
    if (line.indent !== undefined) row += line.blanks.split('\n').length;
    return { row, line };
  });
}

/** Numbers stay where a change can count on from them, or they on from a change: only what begins and ends between two can go. */
function keepCounted(lines: readonly Row[], isNear: Uint8Array): void {
  const counted = new Map<string, number[]>();
  const keep = (rows: readonly number[] = []) => {
    for (const row of rows) isNear[row] = 1;
  };
  for (const { row, line } of lines) {
    const { parent, indent, number, content } = line;
    if (isNear[row] !== 0) {
      for (const rows of counted.values()) keep(rows);
      counted.clear();
    } else if (number && !parent) {
      const list = `${indent} ${content.marker.trim()} ${/\d/.test(number)}`;
      const rows = counted.get(list);
      const value = readValue(number);
      if (value === 1) counted.set(list, [row]);
      else if (value - 1 === rows?.length) rows.push(row);
      else {
        keep(rows);
        keep([row]);
        counted.delete(list);
      }
    }
  }
}

function cut(
  lines: readonly string[],
  differences: readonly Difference[],
  stretches: readonly Stretch[],
): string {
  const kept: (readonly string[])[] = [];
  let [next, shift, passed] = [0, 0, 0];
  for (const [index, { first, last }] of stretches.entries()) {
    for (let change = differences[passed]; change && change.start <= first; change = differences[++passed])
      shift = change.newEnd - change.end;
    kept.push(lines.slice(next, first + shift), [`${lines[first + shift]}${MARK}${index}`]);
    next = last + 1 + shift;
  }
  return [...kept, lines.slice(next)].flat().join('\n');
}
