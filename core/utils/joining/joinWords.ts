import { formatTags, parseTags } from '../../../common/parseTags';
import { joinLists } from './joinFields';
import { mapStates, type States } from './states';

/** Joins two changes of tags, name by name. */
export function joinNames(states: States<string>): string {
  return formatTags(joinLists(mapStates(states, parseTags), (name) => name));
}

/** Joins two changes of a text that has to stay one line. Where both have changed it, it holds both. */
export function joinTitles(states: States<string>): string {
  return joinParts(states, ' / ');
}

export function joinParts({ base = '', earlier, later }: States<string>, gap: string): string {
  const states = mapStates({ base, earlier, later }, (text) => text.split(gap));
  const parts = joinLists(states, (part) => part);
  return parts.filter((part) => part !== '').join(gap);
}

/** What both have worked since counts together. */
export function addUp({ base = 0, earlier, later }: States<number>): number {
  return Math.max(earlier, later, earlier + later - base);
}
