import { beginsWithDate } from './likeness';
import type { Line } from './line';
import { HEADING } from './parts';

/** Of a date without the signs of a heading. */
const DEEPEST = 7;

/** Tells of one part after another under which heading or date it stands. */
export function createSectionFinder(): (first: Line, isOneLine: boolean) => string {
  const names: string[] = [];
  let section = '';
  // Each day can have the same headings. With any other outer one, a new title would make all sections new.
  const join = () => {
    const day = names.findLast((name) => name && beginsWithDate(name));
    return [...new Set([day, names.at(-1)])].filter(Boolean).join('\n');
  };
  return ({ key, content: { marker, words } }, isOneLine) => {
    const [signs] = HEADING.exec(marker) ?? [];
    if (!signs && !(isOneLine && marker === '' && beginsWithDate(words))) return section;
    names.length = signs?.trimEnd().length ?? DEEPEST;
    const outer = join();
    names.push(key);
    section = join();
    return outer;
  };
}
