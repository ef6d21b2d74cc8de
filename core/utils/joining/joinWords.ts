import { formatTags, parseTags } from '../../../common/parseTags';
import { joinLists } from './joinFields';
import type { States } from './states';

/** Joins two changes of tags, name by name. */
export function joinNames({ base, earlier, later }: States<string>): string {
  const states = { base: parseTags(base), earlier: parseTags(earlier), later: parseTags(later) };
  return formatTags(joinLists(states, (name) => name));
}

/** Joins two changes of a text that has to stay one line. Where both have changed it, it holds both. */
export function joinTitles({ base = '', earlier, later }: States<string>): string {
  const [known, older, newer] = [base, earlier, later].map((title) => title.split(GAP)) as [
    string[],
    string[],
    string[],
  ];
  const titles = joinLists({ base: known, earlier: older, later: newer }, (title) => title);
  return titles.filter((title) => title !== '').join(GAP);
}

const GAP = ' / ';

/** What both have worked since counts together. */
export function addUp({ base = 0, earlier, later }: States<number>): number {
  return Math.max(earlier, later, earlier + later - base);
}
