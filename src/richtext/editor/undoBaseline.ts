import type { Editor } from '@tiptap/core';
import { history, undoDepth } from '@tiptap/pm/history';

/**
 * Makes the present document the one that undo never goes beyond. The steps before it are forgotten, which holds where
 * a comparison wouldn't: the editor marks wiki links by itself, so a loaded document changes.
 */
export function setUndoBaseline({ view, state }: Editor): void {
  const { key } = history().spec;
  const others = state.plugins.filter(({ spec }) => spec.key !== key);
  view.updateState(state.reconfigure({ plugins: others }).reconfigure({ plugins: state.plugins }));
}

export function isAtUndoBaseline(editor: Editor): boolean {
  return undoDepth(editor.state) === 0;
}

/** Undoes one step of the user's, and never what was loaded from outside. */
export function undoAboveBaseline(editor: Editor | null | undefined): boolean {
  if (!editor || isAtUndoBaseline(editor)) return false;
  return editor.chain().focus().undo().run();
}
