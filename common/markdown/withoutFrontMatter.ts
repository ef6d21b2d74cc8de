import { holdsFields } from './holdsFields';

/** With a blank line below it, the first line is a divider. */
const FRONT_MATTER = /^---[ \t]*\r?\n(?![ \t]*\r?\n)(.*?)\n(?:---|\.\.\.)[ \t]*(?=\r?\n|$)/s;

/** The fields at the head of a note, with the lines around them. Empty for a note that has none. */
export function findFrontMatter(markdown: string): string {
  const [found = '', fields = ''] = FRONT_MATTER.exec(markdown) ?? [];
  return holdsFields(fields) ? found : '';
}

/** What a note says begins below its fields, and below the blank line that parts them from it. */
export function withoutFrontMatter(markdown: string): string {
  const { length } = findFrontMatter(markdown);
  return length > 0 ? markdown.slice(length).replace(/^(?:\r?\n){1,2}/, '') : markdown;
}
