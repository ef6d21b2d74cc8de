/*
 * Joins two changed versions of a text by settling which old lines stay and in what order, then
 * hanging the additions of both sides below them. Additions are looked up by the line above them,
 * with undefined for the top of the text, so the order must be known before they are placed. Where
 * both sides have added below one line, matching runs become one, which renames line objects in
 * place.
 */
import { findInOrder } from '../findInOrder';
import { joinOrders } from '../joinFields';
import { mapStates } from '../states';
import type { JoinedLine } from './joinContents';
import { describeSide, keepLines } from './keepLines';
import type { Line, Name, Texts } from './line';
import { type Addition, placeAdditions, SLOTS } from './placeAdditions';

/** The lines of both sides in their order, each once. Lines that both have added get one name. */
export function joinLines(texts: Texts): JoinedLine[] {
  const { base, earlier, later } = texts;
  const sides = [describeSide(base, earlier), describeSide(base, later)] as const;
  const kept = keepLines(base, ...sides);
  const order = orderLines(texts, [...kept.keys()]);
  const [older, newer] = [earlier, later].map((lines, index) => {
    // A line that the other side has carried into another list gets no place, so this side's
    // additions do not follow it there.
    const taken = findTaken(base, lines === earlier ? later : earlier);
    const places = new Map<Name, number>();
    for (const [place, id] of order.entries()) if (!taken.has(id)) places.set(id, place);
    return placeAdditions(lines, base, order, places, sides[index]?.known);
  });
  const joined: JoinedLine[] = [];
  for (const above of [undefined, ...order]) {
    const line = above === undefined ? undefined : kept.get(above);
    if (line) joined.push(line);
    const [own, others] = [older?.get(above) ?? [], newer?.get(above) ?? []];
    if (own.length + others.length === 0) continue;
    const additions = joinAdditions(own, others);
    // Runs of 2 and 3 additions give 3 when one holds the other and 5 when both stand, so only a
    // greater length shows two versions.
    const isBoth = additions.length > Math.max(own.length, others.length);
    const isInstead = (one: Addition) =>
      one.isInstead && others.some(({ below, isInstead }) => isInstead && below === one.below);
    const isContested = isBoth && own.some(isInstead);
    for (const {
      line: { id, content },
    } of additions)
      joined.push({ id, contents: [content], isContested });
  }
  return joined;
}

/** The old order, unless a side has changed it. */
function orderLines(texts: Texts, kept: readonly Name[]): readonly Name[] {
  const standing = new Set(kept);
  const orders = mapStates(texts, (lines) => lines.map(({ id }) => id).filter((id) => standing.has(id)));
  return isSorted(orders.earlier) && isSorted(orders.later) ? kept : joinOrders(orders);
}

/**
 * Old lines have their index in the base as id: 0, 2, 5 has merely lost lines, while in 0, 5, 2
 * one has moved.
 */
function isSorted(ids: readonly Name[]): boolean {
  return ids.every((id, index) => index === 0 || Number(ids[index - 1]) < Number(id));
}

/** What a side has moved from a list that it still has to another old place. New items beside it stay in that list. */
function findTaken(base: readonly Line[], lines: readonly Line[]): ReadonlySet<Name> {
  const known = lines.filter(({ id }) => typeof id === 'number');
  if (isSorted(known.map(({ id }) => id))) return new Set();
  const partOf = ({ id }: Line) => base[Number(id)]?.part ?? 0;
  const isHome = (line: Line) => lines[line.part - 1]?.id === base[partOf(line) - 1]?.id;
  const homes = new Map(known.filter(isHome).map((line) => [partOf(line), line.part]));
  const isTaken = (line: Line) =>
    typeof lines[line.part - 1]?.id === 'number' && (homes.get(partOf(line)) ?? line.part) !== line.part;
  return new Set(known.filter(isTaken).map(({ id }) => id));
}

/** Each stands whole, unless one holds all of the other, as after a joining that was not published. */
function joinAdditions(earlier: readonly Addition[], later: readonly Addition[]): readonly Addition[] {
  if (earlier.length === 0 || later.length === 0) return earlier.length === 0 ? later : earlier;
  const joinSlot = (slot: Addition['slot']) => {
    const [own, others] = [earlier, later].map((side) => side.filter((one) => one.slot === slot)) as [
      Addition[],
      Addition[],
    ];
    // The sort is stable, so at an equal place the earlier side's lines come first.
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
  // Lines change only after all pairs have passed, because a refused match is tried again slot by
  // slot.
  for (const [{ line }, { line: other }] of pairs) {
    line.id = other.id;
    // The larger run is the one returned, so a tick set only in the smaller has to be carried
    // over.
    if (/x/i.test(line.content.box)) other.content = line.content;
  }
  return larger;
}

/**
 * The box is left out, so a ticked item still matches its unticked twin.
 */
function describe({ line: { indent, content } }: Addition): string {
  return `${indent}${content.marker}${content.words}`;
}
