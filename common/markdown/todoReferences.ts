import { decodePercent } from './decodePercent';

const TODO_ADDRESS = /^app:\/\/todo\/([^\s)>]+)$/i;

/** The link that binds a task line to a todo. */
export function todoReferenceMarkdown(text: string, id: string | number): string {
  const label = text.trim().replace(/\r\n?|\n/g, ' ') || '待办';
  return `[${label.replace(/[\\[\]]/g, '\\$&')}](app://todo/${encodeURIComponent(id)})`;
}

/** The `sync_id` or `id` of the todo that the address names, or "". */
export function parseTodoReferenceHref(href: string): string {
  const [, reference = ''] = TODO_ADDRESS.exec(href.trim()) ?? [];
  return decodePercent(reference);
}
