import type { EditorView } from '@tiptap/pm/view';
import { findScrollParent } from '../../utils/dom/findScrollParent';

/** Whether the text is scrolled so that one sees this position. */
export function isInSight(view: EditorView, position: number): boolean {
  const scroller = findScrollParent(view.dom);
  if (!scroller) return true;
  const caret = view.coordsAtPos(position);
  const middle = (caret.top + caret.bottom) / 2;
  const { top, bottom } = scroller.getBoundingClientRect();
  return middle >= top && middle <= bottom;
}
