import { holdsFields } from './holdsFields';

const FRONT_MATTER = /^---\r?\n((?:.*?\n)??)---[ \t]*(?:\r?\n|$)/s;

/** What a note says begins below its fields. */
export function withoutFrontMatter(markdown: string): string {
  return markdown.replace(FRONT_MATTER, (found, fields: string) => (holdsFields(fields) ? '' : found));
}
