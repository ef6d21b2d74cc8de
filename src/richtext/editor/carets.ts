import { Extension } from '@tiptap/core';
import { GapCursor } from '@tiptap/pm/gapcursor';
import type { Node } from '@tiptap/pm/model';
import { NodeSelection, Selection, TextSelection, type Transaction } from '@tiptap/pm/state';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    carets: { leaveSelectedBlock: () => ReturnType };
  }
}

/** Never a selected picture, which the first key or tool would replace. */
export function caretNear(doc: Node, position: number): Selection {
  const $at = doc.resolve(Math.min(position, doc.content.size));
  return Selection.findFrom($at, 1, true) ?? Selection.findFrom($at, -1, true) ?? new GapCursor($at);
}

/** Behind a picture, a table or code the caret stands in the gap, where the first key makes a paragraph. */
export function caretAtEnd(doc: Node): Selection {
  const last = Selection.atEnd(doc);
  const isInText = last instanceof TextSelection && !last.$head.parent.type.spec.code;
  return isInText && !doc.lastChild?.type.spec.isolating
    ? last
    : new GapCursor(doc.resolve(doc.content.size));
}

/** The next key would replace a picture or formula that stays selected after it was inserted. */
export function leaveSelectedBlock(tr: Transaction): void {
  if (!(tr.selection instanceof NodeSelection && tr.selection.node.isBlock)) return;
  const { $to } = tr.selection;
  if (!$to.nodeAfter?.isTextblock) tr.insert($to.pos, tr.doc.type.schema.node('paragraph'));
  tr.setSelection(TextSelection.near(tr.doc.resolve($to.pos)));
}

/** For the toolbar, which must not load the editor's libraries. */
export const caretCommands = Extension.create({
  name: 'caretCommands',
  addCommands: () => ({
    leaveSelectedBlock:
      () =>
      ({ tr, dispatch }) => {
        if (dispatch) leaveSelectedBlock(tr);
        return true;
      },
  }),
});
