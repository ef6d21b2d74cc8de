import { compareLists, type Difference } from '../../../../common/compareLists';
import { mapStates, type States } from '../states';
import { isDate } from './likeness';
import { readNumber } from './numbers';

/** What stands near a change tells where it belongs. */
const SURROUNDINGS = 4;
/** Fewer lines are joined as fast as they are left out. */
const FEWEST = 10;
/** Stands between the first of the lines that are left out and their number. */
const MARK = '\0';
/** A line of a paragraph or a list, behind which no formula can end. */
const TEXT = /^\s*(?:[-*+]\s+(?:\[[ xX]\]\s+)?)?([\p{L}\p{N}](?!.*(?:\$\$|\\\])).*)$/u;

type Texts = Required<States<string>>;

interface Stretch {
  readonly first: number;
  readonly end: number;
}

/** Of a long text most is as it was on both sides, and has not to be joined. Its first line stands for it. */
export function leaveOut(texts: Texts): {
  readonly texts: Texts;
  readonly putBack: (joined: string) => string;
} {
  const lines = mapStates(texts, (text) => text.split('\n'));
  const differences = mapStates(lines, (own) => compareLists(lines.base, own));
  const stretches = listUntouched(lines.base, [...differences.earlier, ...differences.later]);
  if (stretches.length === 0 || texts.base.includes(MARK)) return { texts, putBack: (joined) => joined };
  const shorten = (side: keyof Texts) => cut(lines[side], differences[side], stretches);
  return {
    texts: { base: shorten('base'), earlier: shorten('earlier'), later: shorten('later') },
    putBack: (joined) =>
      joined.replace(/^.*\0(\d+)$/gm, (_, index) => {
        const { first = 0, end = 0 } = stretches[Number(index)] ?? {};
        return lines.base.slice(first, end).join('\n');
      }),
  };
}

/** Without headings and numbers, on which other lines depend. */
function listUntouched(base: readonly string[], differences: readonly Difference[]): Stretch[] {
  const isNear = new Uint8Array(base.length);
  for (const { start, end } of differences)
    isNear.fill(1, Math.max(0, start - SURROUNDINGS), end + SURROUNDINGS);
  const stretches: Stretch[] = [];
  let [first, last] = [-1, -1];
  for (let index = 0; index <= base.length; index++) {
    const line = base[index];
    if (line === undefined || isNear[index] || !isText(line)) {
      if (last - first >= FEWEST) stretches.push({ first, end: last + 1 });
      [first, last] = [-1, -1];
    } else if (/^\S/.test(line)) {
      if (first < 0) first = index;
      if (describe(line) === describe(base[first])) last = index;
    }
  }
  return stretches;
}

function isText(line: string): boolean {
  if (line.trim() === '') return true;
  const [, words = ''] = TEXT.exec(line) ?? [];
  return words !== '' && !readNumber(words) && !isDate(words);
}

/** Its bullet, or nothing. */
function describe(line = ''): string {
  return /^[-*+]/.exec(line)?.[0] ?? '';
}

function cut(
  lines: readonly string[],
  differences: readonly Difference[],
  stretches: readonly Stretch[],
): string {
  const kept: (readonly string[])[] = [];
  let [next, shift, passed] = [0, 0, 0];
  for (const [index, { first, end }] of stretches.entries()) {
    for (let change = differences[passed]; change && change.start <= first; change = differences[++passed])
      shift = change.newEnd - change.end;
    kept.push(lines.slice(next, first + shift), [`${lines[first + shift]}${MARK}${index}`]);
    next = end + shift;
  }
  return [...kept, lines.slice(next)].flat().join('\n');
}
