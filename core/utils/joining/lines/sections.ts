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
  return ({ key, content: { marker, words } }) => {
    const [signs] = HEADING.exec(marker) ?? [];
    if (!signs && (marker !== '' || !beginsWithDate(words))) return section;
    names.length = signs?.trimEnd().length ?? DEPTH[/^\d+:/.test(words) ? 'time' : 'date'];
    const outer = join();
    names.push(key);
    section = join();
    return outer;
  };
}
