import { mapStates } from '../states';
import { takeChange } from '../takeChange';
import type { Line, Name, Texts } from './line';
import { readValue, writeNumber } from './numbers';
import type { WrittenLine } from './writeLines';

/**
 * Gives the numbered items and headings of a joined text their numbers. What counted on from the one before goes on doing so,
 * whatever stands between them. Other numbers are the user's own words.
 */
export function countItems(joined: readonly WrittenLine[], texts: Texts): WrittenLine[] {
  const leaders = mapStates(texts, findLeaders);
  const numbers = mapStates(texts, (lines) => new Map(lines.map(({ id, number }) => [id, number])));
  const lists = new Lists();
  const sides = ['earlier', 'later'] as const;
  for (const id of new Set(sides.flatMap((side) => [...leaders[side].keys()]))) {
    const before = leaders.base.get(id);
    const changed = sides.filter((side) => leaders[side].has(id) && leaders[side].get(id) !== before);
    // Where the one before is gone, the item has been parted from its list only if it has kept its number.
    const isParted = changed.some(
      (side) =>
        leaders[side].get(id) === undefined &&
        before !== undefined &&
        (leaders[side].has(before) || numbers[side].get(id) === numbers.base.get(id)),
    );
    if (isParted) continue;
    const own = changed.flatMap((side) => leaders[side].get(id) ?? []);
    for (const leader of own.length > 0 ? own : [before ?? id]) lists.unite(id, leader);
  }
  const firsts = mapStates(texts, (lines) => {
    const numbers = new Map<Name, string>();
    for (const { id, number } of lines) {
      const list = lists.find(id);
      if (number && !numbers.has(list)) numbers.set(list, number);
    }
    return numbers;
  });
  const counts = new Map<Name, number>();
  return joined.map((line) => {
    if (!line.number) return line;
    const list = lists.find(line.id);
    const first = takeChange(mapStates(firsts, (numbers) => numbers.get(list))) ?? line.number;
    const count = counts.get(list) ?? 0;
    counts.set(list, count + 1);
    return { ...line, number: count === 0 ? first : writeNumber(readValue(first) + count, first) };
  });
}

/** For each numbered line the one from which it counts on. */
function findLeaders(lines: readonly Line[]): ReadonlyMap<Name, Name | undefined> {
  const leaders = new Map<Name, Name | undefined>();
  const lasts = new Map<string, Line>();
  for (const line of lines) {
    if (!line.number) continue;
    const { id, parent, indent, number, content } = line;
    const kind = `${parent?.id} ${indent} ${content.marker.trim()} ${/\d/.test(number)}`;
    const last = lasts.get(kind);
    leaders.set(id, last && readValue(last.number) + 1 === readValue(number) ? last.id : undefined);
    lasts.set(kind, line);
  }
  return leaders;
}

/** Items that count on from one another. */
class Lists {
  private readonly owners = new Map<Name, Name>();

  find(id: Name): Name {
    let own = id;
    for (let next = this.owners.get(own); next !== undefined; next = this.owners.get(own)) own = next;
    if (own !== id) this.owners.set(id, own);
    return own;
  }

  unite(one: Name, other: Name): void {
    const [first, second] = [this.find(one), this.find(other)];
    if (first !== second) this.owners.set(first, second);
  }
}
