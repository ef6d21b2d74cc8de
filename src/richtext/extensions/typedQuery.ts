import type { Range } from '@tiptap/core';
import { isHistoryTransaction } from '@tiptap/pm/history';
import type { EditorState, StateField, Transaction } from '@tiptap/pm/state';

/** Marks what closes such a menu until something is typed again. */
export const CLOSES_SUGGESTIONS = 'closesSuggestions';

/**
 * What a menu of suggestions goes by: the query at the caret, from the moment in which something is typed there until the caret
 * leaves it. A caret that only passes through must not open a menu, which would take its keys.
 */
export function typedQuery<Query extends Range>(
  find: (state: EditorState) => Query | null,
): StateField<Query | null> {
  return {
    init: () => null,
    apply: (tr, typed, _before, state) => {
      const found = tr.getMeta(CLOSES_SUGGESTIONS) ? null : find(state);
      const isSame = found && typed && found.from === tr.mapping.map(typed.from);
      return isSame || (found && isTypedAt(found.to, tr)) ? found : null;
    },
  };
}

function isTypedAt(caret: number, tr: Transaction): boolean {
  if (!tr.docChanged || isHistoryTransaction(tr) || tr.getMeta('preventUpdate')) return false;
  const change = tr.changedRange();
  return change !== null && change.from <= caret && caret <= change.to;
}
