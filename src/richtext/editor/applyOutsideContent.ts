import type { Editor } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import type { Node } from '@tiptap/pm/model';
import type { Step } from '@tiptap/pm/transform';
import { findScrollParent } from '../../utils/dom/findScrollParent';
import { holdSight } from '../../utils/dom/holdSight';
import { followSelection } from './followSelection';
import { setUndoBaseline } from './undoBaseline';

/** Replaces the whole document. That is no edit, and the selection and the part in sight stay. Undo leads back only over a step. */
export function applyOutsideContent(editor: Editor, doc: Node, step?: Step): void {
  const { view, state } = editor;
  const scroller = findScrollParent(view.dom);
  const bringBack = scroller && holdSight(scroller, view.dom);
  const tr = state.tr.replaceWith(0, state.doc.content.size, doc.content);
  tr.setSelection(followSelection(state, tr.doc));
  if (step) tr.step(step);
  view.dispatch(
    closeHistory(tr)
      .setMeta('preventUpdate', true)
      .setMeta('addToHistory', step !== undefined),
  );
  if (step) view.dispatch(closeHistory(view.state.tr));
  else setUndoBaseline(editor);
  bringBack?.();
  if (!view.hasFocus()) editor.off('focus', showCaret).on('focus', showCaret);
}

/** The page's own caret fell to the beginning of its paragraph with the replaced text, and a dialog leads the focus back there. */
function showCaret({ editor }: { readonly editor: Editor }): void {
  editor.off('focus', showCaret);
  editor.view.focus();
}
