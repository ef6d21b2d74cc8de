import { beginsWithDate } from './likeness';
import type { Line } from './line';
import { HEADING } from './parts';

/** Of a date without the signs of a heading. */
const DEEPEST = 7;

/** Tells of one part after another under which heading or date it stands. */
export function createSectionFinder(): (first: Line) => string {
  const names: string[] = [];
  let section = '';
  // Each day can have the same headings. With any other outer one, a new title would make all sections new.
  const join = () => [names.findLast(beginsWithDate), names.at(-1)].join('\n').trim();
  return ({ key, content: { marker, words } }) => {
    const [signs] = HEADING.exec(marker) ?? [];
    if (!signs && (marker !== '' || !beginsWithDate(words))) return section;
    names.length = signs?.trimEnd().length ?? DEEPEST;
    const outer = join();
    names.push(key);
    section = join();
    return outer;
  };
}
