import type { Mark } from '@tiptap/pm/model';
import { type EditorState, Plugin, PluginKey, type Transaction } from '@tiptap/pm/state';

const key = new PluginKey<Mark | undefined>('linkBeforeCaret');

/**
 * Who puts the caret right behind a link, as a click on its last letter does, may mean the link. Who has just written there
 * doesn't.
 */
export const linkBeforeCaretPlugin = new Plugin<Mark | undefined>({
  key,
  state: {
    init: () => undefined,
    apply: (tr, link) => {
      if (tr.docChanged) return undefined;
      return tr.selectionSet ? findLink(tr) : link;
    },
  },
});

export function linkBeforeCaret(state: EditorState): Mark | undefined {
  return key.getState(state);
}

function findLink({ doc, selection: { empty, $from } }: Transaction): Mark | undefined {
  return empty ? doc.type.schema.marks.link?.isInSet($from.nodeBefore?.marks ?? []) : undefined;
}
