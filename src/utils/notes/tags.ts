import { isRecord } from '../../../common/isRecord';
import { parseTags } from '../../../common/parseTags';

export { formatTags as joinTags, parseTags } from '../../../common/parseTags';
export { validateTagName, validateTags as validateTagList } from '../../../common/validateTags';

/** How many tags the tag popover lets a note carry, unless told otherwise. */
export const MAX_NOTE_TAGS = 5;

/** The names in the answer to a request for suggestions, each once. A failure suggests nothing. */
export function normalizeTagSuggestions(answer: unknown): string[] {
  const list = isRecord(answer) && answer.success !== false ? answer.data : answer;
  if (!Array.isArray(list)) return [];
  return [...new Set(parseTags(list.filter((name) => typeof name === 'string')))];
}

/** Chinese keyboards give the second one. */
export const COMMA = /[,，]/;
/** Tags are shown with one before their names, so people type it. */
export const LEADING_HASH = /^\s*[#＃]+/;

export function readTypedTags(text: string): string[] {
  return parseTags(text.split(COMMA).map((name) => name.replace(LEADING_HASH, '')));
}
