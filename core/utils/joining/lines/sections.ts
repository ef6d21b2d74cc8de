import { beginsWithDate } from './likeness';
import type { Line } from './line';
import { HEADING } from './parts';

/** Without the signs of a heading. A time belongs to a day. */
const DEPTH = { date: 7, time: 8 };

/** Tells of one part after another under which heading or date it stands. */
export function createSectionFinder(): (first: Line) => string {
  const names: string[] = [];
  let section = '';
  // Each day can have the same headings. With any other outer one, a new title would make all sections new.
  const join = () => [names.slice(0, DEPTH.time).findLast(beginsWithDate), names.at(-1)].join('\n').trim();
  return (first) => {
    const depth = findDepth(first);
    if (depth === undefined) return section;
    names.length = depth;
    const outer = join();
    names.push(first.key);
    section = join();
    return outer;
  };
}

/** Nothing for what is neither a heading nor a date. */
export function findDepth({ content: { marker, words } }: Line): number | undefined {
  const [signs] = HEADING.exec(marker) ?? [];
  if (signs) return signs.trimEnd().length;
  return marker === '' && beginsWithDate(words) ? DEPTH[/^\d+:/.test(words) ? 'time' : 'date'] : undefined;
}
