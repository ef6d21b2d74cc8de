import { decodePercent } from './decodePercent';

const TODO_ADDRESS = /^app:\/\/todo\/([^\s)>]+)$/i;

/** Stands in the line of a task without words, which would be no link. */
export const NAMELESS = '待办';

/** Names are no Markdown. Who reads task lines takes a backslash off any character, and knows no entities. */
const SIGNS = /[\\[\]*`$]|<(?=\S)|&(?=#?\w+;)|([~=+])(?=\1)|\b_|_\b|\{/g;

/** The link that binds a task line to a todo. */
export function todoReferenceMarkdown(text: string, id: string | number): string {
  const label = text.trim().replace(/\r\n?|\n/g, ' ') || NAMELESS;
  return `[${label.replace(SIGNS, '\\$&')}](app://todo/${encodeURIComponent(id)})`;
}

/** The `sync_id` or `id` of the todo that the address names, or "". */
export function parseTodoReferenceHref(href: string): string {
  const [, reference = ''] = TODO_ADDRESS.exec(href.trim()) ?? [];
  return decodePercent(reference);
}
