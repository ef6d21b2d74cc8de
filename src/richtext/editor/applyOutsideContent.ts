import type { Editor } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import type { Node } from '@tiptap/pm/model';
import { findScrollParent } from '../../utils/dom/findScrollParent';
import { holdSight } from '../../utils/dom/holdSight';
import { caretNear } from './carets';
import { setUndoBaseline } from './undoBaseline';

/** Replaces the whole document. That is no edit, and the caret and the part in sight stay. Undo leads back only over a step. */
export function applyOutsideContent(editor: Editor, doc: Node, isStep = false): void {
  const { view, state } = editor;
  const scroller = findScrollParent(view.dom);
  const bringBack = scroller && holdSight(scroller, view.dom);
  const tr = state.tr.replaceWith(0, state.doc.content.size, doc.content);
  tr.setSelection(caretNear(tr.doc, followCaret(state.selection.from, state.doc, doc)));
  view.dispatch(closeHistory(tr).setMeta('preventUpdate', true).setMeta('addToHistory', isStep));
  if (isStep) view.dispatch(closeHistory(view.state.tr));
  else setUndoBaseline(editor);
  bringBack?.();
  if (!view.hasFocus()) editor.off('focus', showCaret).on('focus', showCaret);
}

/** The page's own caret fell to the beginning of its paragraph with the replaced text, and a dialog leads the focus back there. */
function showCaret({ editor }: { readonly editor: Editor }): void {
  editor.off('focus', showCaret);
  editor.view.focus();
}

/** Behind all that has changed, the caret moves with its text. A paragraph that was cut short keeps it. */
function followCaret(caret: number, before: Node, after: Node): number {
  const start = before.content.findDiffStart(after.content);
  const end = before.content.findDiffEnd(after.content);
  if (start === null || !end || caret <= start) return caret;
  if (caret >= end.a) return Math.max(start, caret + end.b - end.a);
  return before.resolve(caret).start() <= start ? Math.min(caret, after.resolve(start).end()) : caret;
}
