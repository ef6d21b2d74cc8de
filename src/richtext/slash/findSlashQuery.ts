import { type Editor, Extension, type Range } from '@tiptap/core';
import { type EditorState, Plugin, PluginKey } from '@tiptap/pm/state';
import { typedQuery } from '../extensions/typedQuery';

const LONGEST_QUERY = 24;
/** Not inside a word, as in a path or a date. */
const QUERY_AT_END = new RegExp(String.raw`(?:^|\s)/([^\s/]{0,${LONGEST_QUERY}})$`);

export interface SlashQuery {
  /** What was typed after the slash. */
  readonly query: string;
  /** From the slash to the caret. */
  readonly range: Range;
}

type TypedSlash = Range & Pick<SlashQuery, 'query'>;

const key = new PluginKey<TypedSlash | null>('slashQuery');

export const slashQuery = Extension.create({
  name: 'slashQuery',
  addProseMirrorPlugins: () => [new Plugin({ key, state: typedQuery(readSlashQuery) })],
});

export function findSlashQuery(editor: Editor | null | undefined): SlashQuery | null {
  const typed = editor && key.getState(editor.state);
  return typed ? { query: typed.query, range: { from: typed.from, to: typed.to } } : null;
}

function readSlashQuery({ selection }: EditorState): TypedSlash | null {
  if (!selection.empty) return null;
  const { parent, parentOffset, pos } = selection.$from;
  if (!parent.isTextblock || parent.type.spec.code) return null;
  // Asked at every key, so no more is read than the longest query with its slash and the blank before it.
  const text = parent.textBetween(Math.max(0, parentOffset - LONGEST_QUERY - 2), parentOffset, '\n', '\n');
  const query = QUERY_AT_END.exec(text)?.[1];
  return query === undefined ? null : { query, from: pos - query.length - 1, to: pos };
}
