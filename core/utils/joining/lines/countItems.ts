import { mapStates } from '../states';
import { takeChange } from '../takeChange';
import type { NamedLine, NamedTexts } from './nameLines';
import type { WrittenLine } from './readLines';

/** The number of an item, and what it follows from. */
interface Place {
  readonly number: string;
  /** The first number of its list. */
  readonly start: string;
  /** Whether all numbers of the list follow one another, as the editor writes them. Others are the user's own words. */
  readonly isCounted: boolean;
}

/** Gives the numbered items of a joined text their numbers. */
export function countItems(joined: readonly WrittenLine[], texts: NamedTexts): WrittenLine[] {
  const known = mapStates(texts, findPlaces);
  const numbers = new Map<WrittenLine, string | undefined>();
  for (const items of findLists(joined)) {
    const places = items.map(({ id }) => mapStates(known, (own) => own.get(id)));
    const isCounted = places.every((place) =>
      [place.earlier, place.later].every((side) => side?.isCounted !== false),
    );
    const first = places[0] && takeChange(places[0], ({ start }) => start);
    for (const [index, item] of items.entries()) {
      const own = places[index] && takeChange(places[index], ({ number }) => number);
      numbers.set(item, isCounted ? String(Number(first?.start) + index) : own?.number);
    }
  }
  return joined.map((line) => (line.number ? { ...line, number: numbers.get(line) ?? line.number } : line));
}

function findPlaces(lines: readonly NamedLine[]): ReadonlyMap<unknown, Place> {
  return new Map(
    findLists(lines).flatMap((items) => {
      const start = items[0]?.number ?? '';
      const isCounted = items.every(({ number }, index) => number === String(Number(start) + index));
      return items.map(({ id, number }): [unknown, Place] => [id, { number, start, isCounted }]);
    }),
  );
}

/** The items of each numbered list. */
function findLists<Item extends WrittenLine>(lines: readonly Item[]): Item[][] {
  const lists: Item[][] = [];
  /** Those that can go on, by the item that they belong to. */
  const open = new Map<unknown, Item[]>();
  for (const line of lines) {
    const list = open.get(line.parent);
    const isGoingOn = list?.[0] !== undefined && goesOn(list[0], line);
    if (!isGoingOn) open.delete(line.parent);
    if (!line.number) continue;
    if (isGoingOn) list.push(line);
    else {
      const items = [line];
      open.set(line.parent, items);
      lists.push(items);
    }
  }
  return lists;
}

/** Whether the list that began with `first` can have items below `line`. */
function goesOn(
  first: WrittenLine,
  { indent = '', blanks, number, content: { marker } }: WrittenLine,
): boolean {
  // An empty paragraph parts two lists, and text below a blank line ends one.
  if (!number) return marker === '' && blanks === '';
  return (
    indent === (first.indent ?? '') && marker[0] === first.content.marker[0] && blanks.split('\n').length < 3
  );
}
