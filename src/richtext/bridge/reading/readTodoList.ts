import type { Node, Schema } from '@tiptap/pm/model';
import type { Token } from 'markdown-it';
import { readLabel } from './InlineReader';

const LIST_ADDRESS = /^app:\/\/todo-list\/([^?#]+)/;

/** A link to a list of todos that is alone in its paragraph is that list, in an editor that can show one. */
export function readTodoList(schema: Schema, tokens: readonly Token[]): Node | undefined {
  const [, path] = LIST_ADDRESS.exec(tokens[0]?.attrGet('href') ?? '') ?? [];
  if (!path || tokens.findIndex(({ type }) => type === 'link_close') !== tokens.length - 1) return undefined;
  const label = tokens.slice(1, -1);
  const reference = decodeScope(path);
  if (!reference || label.some(({ type }) => type === 'image')) return undefined;
  return schema.nodes.todoListEmbed?.create({ reference, title: readLabel(label) || '待办' });
}

function decodeScope(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return ''; // Written by hand; it stays a link.
  }
}
