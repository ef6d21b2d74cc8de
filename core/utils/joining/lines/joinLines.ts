import { findInOrder } from '../findInOrder';
import { joinOrders } from '../joinFields';
import { mapStates } from '../states';
import type { JoinedLine } from './joinContents';
import { keepLines } from './keepLines';
import type { Line, Texts } from './line';
import { type Addition, placeAdditions, SLOTS } from './placeAdditions';

/** The lines of both sides in their order, each once. Lines that both have added get one name. */
export function joinLines(texts: Texts): JoinedLine[] {
  const { base, earlier, later } = texts;
  const kept = keepLines(texts);
  const order = joinOrders(
    mapStates(texts, (lines) => lines.map(({ id }) => id).filter((id) => kept.has(id))),
  );
  const [older, newer] = [placeAdditions(earlier, order, base), placeAdditions(later, order, base)];
  const replaced = findReplaced(texts);
  const joined: JoinedLine[] = [];
  for (const above of [undefined, ...order]) {
    const line = above === undefined ? undefined : kept.get(above);
    if (line) joined.push(line);
    const [own, others] = [older.get(above) ?? [], newer.get(above) ?? []];
    const additions = joinAdditions(own, others);
    const isBoth = additions.length > Math.max(own.length, others.length);
    const isContested = isBoth && additions.some(({ below }) => replaced.has(below));
    for (const {
      line: { id, content },
    } of additions)
      joined.push({ id, contents: [content], isContested });
  }
  return joined;
}

/** Each stands whole, unless one holds all of the other, as after a joining that was not published. */
function joinAdditions(earlier: readonly Addition[], later: readonly Addition[]): readonly Addition[] {
  if (earlier.length === 0 || later.length === 0) return earlier.length === 0 ? later : earlier;
  const joinSlot = (slot: Addition['slot']) => {
    const [own, others] = [earlier, later].map((side) => side.filter((one) => one.slot === slot)) as [
      Addition[],
      Addition[],
    ];
    return unite(own, others) ?? [...own, ...others].sort((one, other) => one.below - other.below);
  };
  return unite(earlier, later) ?? SLOTS.flatMap(joinSlot);
}

function unite(earlier: readonly Addition[], later: readonly Addition[]): readonly Addition[] | undefined {
  const [smaller, larger] = earlier.length < later.length ? [earlier, later] : [later, earlier];
  const places = findInOrder(smaller.map(describe), larger.map(describe));
  const pairs = places?.map((place, index) => [smaller[index], larger[place]] as [Addition, Addition]);
  // What both have written below different headings are two things.
  if (!pairs?.every(([one, other]) => other.slot !== 'section' || one.slot === 'section')) return undefined;
  for (const [{ line }, { line: other }] of pairs) {
    line.id = other.id;
    if (/x/i.test(line.content.box)) other.content = line.content;
  }
  return larger;
}

function describe({ line: { indent, content } }: Addition): string {
  return `${indent}${content.marker}${content.words}`;
}

/** The old lines below which both have written something else in place of the same text. */
function findReplaced({ base, earlier, later }: Texts): ReadonlySet<number> {
  const [older, newer] = [earlier, later].map((lines) => new Set(lines.map(({ id }) => id))) as [
    Set<Line['id']>,
    Set<Line['id']>,
  ];
  const replaced = new Set<number>();
  let [last, lastOlder, lastNewer] = [-1, -1, -1];
  for (const [index, { content, isFenced }] of base.entries()) {
    if (older.has(index)) lastOlder = index;
    if (newer.has(index)) lastNewer = index;
    if (older.has(index) || newer.has(index)) last = index;
    else if (lastOlder === last && lastNewer === last && !content.marker && !isFenced) replaced.add(last);
  }
  return replaced;
}
