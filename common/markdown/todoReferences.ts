import { decodePercent } from './decodePercent';
import { MARKS } from './plainText';

const TODO_ADDRESS = /^app:\/\/todo\/([^\s)>]+)$/i;

/** Stands in the line of a task without words, which would be no link. */
export const NAMELESS = '待办';

/** Other readers of task lines take a backslash off any character, and know no entities. */
const LABEL_MARKS = new RegExp(`${MARKS.source}|[[\\]]`, 'gu');

/** The link that binds a task line to a todo. */
export function todoReferenceMarkdown(text: string, id: string | number): string {
  const label = text.trim().replace(/\r\n?|\n/g, ' ') || NAMELESS;
  return `[${label.replace(LABEL_MARKS, '\\$&')}](app://todo/${encodeURIComponent(id)})`;
}

/** The `sync_id` or `id` of the todo that the address names, or "". */
export function parseTodoReferenceHref(href: string): string {
  const [, reference = ''] = TODO_ADDRESS.exec(href.trim()) ?? [];
  return decodePercent(reference);
}
