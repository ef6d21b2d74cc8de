import { type Editor, Extension } from '@tiptap/core';
import { GapCursor } from '@tiptap/pm/gapcursor';
import type { Node } from '@tiptap/pm/model';
import { NodeSelection, Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import type { Mapping } from '@tiptap/pm/transform';
import { isEmptyParagraph } from '../bridge/isEmptyParagraph';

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

/** Behind a picture, a table, a quote or code the caret stands in the gap, where the first key makes a paragraph. */
export function caretAtEnd(doc: Node): Selection {
  const last = Selection.atEnd(doc);
  const isInText = last instanceof TextSelection && !last.$head.parent.type.spec.code;
  const { isolating, createGapCursor } = doc.lastChild?.type.spec ?? {};
  return isInText && !isolating && !createGapCursor ? last : new GapCursor(doc.resolve(doc.content.size));
}

/**
 * The next key would replace a picture or formula that stays selected after it was inserted. One writes on behind it in the
 * rest of the line that it has parted, or in a line of its own, and not in a text that stood there before the `change`.
 */
export function leaveSelectedBlock(tr: Transaction, change: Mapping = tr.mapping): void {
  if (!(tr.selection instanceof NodeSelection && tr.selection.node.isBlock)) return;
  const { pos, nodeAfter } = tr.selection.$to;
  const isLineFree =
    nodeAfter && (isEmptyParagraph(nodeAfter) || (nodeAfter.isTextblock && isNewBlock(change, pos)));
  if (!isLineFree) tr.insert(pos, tr.doc.type.schema.node('paragraph'));
  tr.setSelection(TextSelection.near(tr.doc.resolve(pos)));
}

/** Whether the change has made the block that begins here, or has made it out of another. */
export function isNewBlock(change: Mapping, position: number): boolean {
  return change.invert().mapResult(position).deletedAfter;
}

/** Below a quote or code, where the next press would take away all of it. */
function enterTextAbove({ editor }: { readonly editor: Editor }): boolean {
  const { selection, tr } = editor.state;
  const above = selection.$head.nodeBefore;
  if (!(selection instanceof GapCursor) || !above || above.isAtom || above.type.spec.isolating) return false;
  editor.view.dispatch(tr.setSelection(Selection.near(selection.$head, -1)).scrollIntoView());
  return true;
}

/** The commands are for the toolbar, which must not load the editor's libraries. */
export const caretCommands = Extension.create({
  name: 'caretCommands',
  addKeyboardShortcuts: () => ({ Backspace: enterTextAbove }),
  addCommands: () => ({
    leaveSelectedBlock:
      () =>
      ({ tr, dispatch }) => {
        if (dispatch) leaveSelectedBlock(tr);
        return true;
      },
  }),
});
