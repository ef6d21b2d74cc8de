import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { caretNear } from './carets';
import { setUndoBaseline } from './undoBaseline';

/** Replaces the whole document. That is no edit and no step to undo, and the caret and the part in sight stay. */
export function applyOutsideContent(editor: Editor, doc: Node): void {
  const { view, state } = editor;
  const scroller = findScrollParent(view.dom);
  const scrollTop = scroller?.scrollTop ?? 0;
  const tr = state.tr.replaceWith(0, state.doc.content.size, doc.content);
  tr.setSelection(caretNear(tr.doc, followCaret(state.selection.from, state.doc, doc)));
  view.dispatch(tr.setMeta('preventUpdate', true).setMeta('addToHistory', false));
  setUndoBaseline(editor);
  if (scroller) scroller.scrollTop = scrollTop;
}

/** Behind all that has changed, the caret moves with its text. */
function followCaret(caret: number, { content: before }: Node, { content: after }: Node): number {
  const start = before.findDiffStart(after);
  const end = before.findDiffEnd(after);
  if (start === null || !end || caret <= start || caret < end.a) return caret;
  return Math.max(start, caret + end.b - end.a);
}

function findScrollParent(element: Element): Element | undefined {
  for (let outer = element.parentElement; outer; outer = outer.parentElement) {
    const scrolls = ['auto', 'scroll'].includes(getComputedStyle(outer).overflowY);
    if (scrolls && outer.scrollHeight > outer.clientHeight) return outer;
  }
  return undefined;
}
