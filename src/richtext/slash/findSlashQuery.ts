import type { Editor, Range } from '@tiptap/core';

const LONGEST_QUERY = 24;
/** Not inside a word, as in a path or a date. */
const QUERY_AT_END = new RegExp(String.raw`(?:^|\s)/([^\s/]{0,${LONGEST_QUERY}})$`);

export interface SlashQuery {
  /** What was typed after the slash. */
  readonly query: string;
  /** From the slash to the caret. */
  readonly range: Range;
}

export function findSlashQuery(editor: Editor | null | undefined): SlashQuery | null {
  if (!editor?.state.selection.empty) return null;
  const { parent, parentOffset, pos } = editor.state.selection.$from;
  if (!parent.isTextblock || parent.type.spec.code) return null;
  // Asked at every key, so no more is read than the longest query with its slash and the blank before it.
  const text = parent.textBetween(Math.max(0, parentOffset - LONGEST_QUERY - 2), parentOffset, '\n', '\n');
  const query = QUERY_AT_END.exec(text)?.[1];
  return query === undefined ? null : { query, range: { from: pos - query.length - 1, to: pos } };
}
