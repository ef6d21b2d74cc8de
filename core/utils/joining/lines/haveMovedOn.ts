import { pairSingle } from '../../../../common/compareLists';
import { readMarked } from './leaveOut';
import type { Line } from './line';
import { readLines } from './readLines';

export interface Heading {
  readonly at: number;
  readonly depth: number;
  readonly key: string;
}

interface Text {
  readonly lines: readonly Line[];
  readonly headings: readonly Heading[];
}

/**
 * Whether headings have got the names of others, as where all weeks of a plan move on by one. What the text says only once then
 * still stands at its place, in more than one week: a single task can have been taken along to the next.
 */
export function haveMovedOn(from: Text, to: Text, leftOut: string): boolean {
  const [old, own] = [from.headings, to.headings];
  if (old.length !== own.length || old.some(({ depth }, index) => depth !== own[index]?.depth)) return false;
  const places = pairKeys(old, own);
  if (places.every((place, index) => place < 0 || place === index)) return false;

  let week = -1;
  const weeks = old.map(({ key }, index) => {
    if (places[index] === index) week = -1;
    // Else it is one that stands below each week.
    else if (key !== own[index]?.key) week = index;
    return week;
  });
  const [texts, ownTexts] = [describe(from, weeks), describe(to, weeks)];
  const pairs = pairKeys(texts, ownTexts).flatMap((place, index) => {
    const [line, match] = [texts[index], ownTexts[place]];
    return line && match ? [{ ...line, isInPlace: line.week === match.week }] : [];
  });
  if (!pairs.every(({ isInPlace }) => isInPlace)) return false;
  // Also where neither side has touched the text, it can say the same.
  const others = new Set(readLines(leftOut).map(({ key }) => key));
  const single = pairs.filter((line) => line.week >= 0 && !others.has(line.key));
  return new Set(single.map((line) => line.week)).size > 1;
}

function describe({ lines, headings }: Text, weeks: readonly number[]) {
  let next = 0;
  return lines.map(({ key }, at) => {
    const isHeading = headings[next]?.at === at;
    if (isHeading) next++;
    return { key: isHeading ? '' : readMarked(key), week: weeks[next - 1] ?? -1 };
  });
}

function pairKeys(from: readonly { key: string }[], to: readonly { key: string }[]): number[] {
  return pairSingle(
    from.map(({ key }) => key),
    to.map(({ key }) => key),
  );
}
