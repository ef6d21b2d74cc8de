import { redoDepth, undoDepth } from '@tiptap/pm/history';
import type { EditorState } from '@tiptap/pm/state';
import type { LinkRename } from '../../../common/markdown/renameLinks';
import type { PastRename } from '../../markdown/history/TextHistory';

export function placeRename(state: EditorState, rename: LinkRename): PastRename {
  return { ...rename, undo: undoDepth(state), redo: redoDepth(state) };
}

/** After an undo or a redo: came after the step that went, so what is back doesn't know of it. */
export function isNews(state: EditorState, { undo, redo }: PastRename): boolean {
  return undo > undoDepth(state) || redo > redoDepth(state);
}

/** Steps that are made from now on know of it. */
export function settleRename(state: EditorState, rename: PastRename): PastRename {
  const { undo, redo } = placeRename(state, rename);
  return { ...rename, undo: Math.min(rename.undo, undo), redo: Math.min(rename.redo, redo) };
}
