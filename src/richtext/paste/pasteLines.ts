/*
 * Builds one transaction that fits pasted or dropped lines in through fitLines, and dispatches it
 * only if that succeeds. On false nothing has changed, not even by a move's removal, and the
 * caller can handle the event otherwise. A drop removes moved text first, then sets the caret,
 * since fitLines works on the transaction's selection.
 */
import type { Slice } from '@tiptap/pm/model';
import { type Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { findMeant } from '../extensions/calloutDecoration';
import { type CutEnds, findCutEnds, WHOLE_LINES } from './cutEnds';
import { fitLines } from './insertLines';

/** Where they stay lines of their own. Elsewhere the editor's own way will do. */
export function pasteLines(view: EditorView, slice: Slice, cut: CutEnds): boolean {
  const { tr } = view.state;
  if (!fitLines(tr, slice, cut)) return false;
  view.dispatch(tr.scrollIntoView().setMeta('paste', true).setMeta('uiEvent', 'paste'));
  return true;
}

/** Likewise. What comes from the text itself stays selected. */
export function dropLines(view: EditorView, slice: Slice, position: number, isMove: boolean): boolean {
  const { tr, selection } = view.state;
  const isWithin = position >= selection.from && position <= selection.to;
  if (isMove && isWithin) return false;
  if (isMove) takeAway(tr, selection);
  // The position was measured before the removal, so it is mapped through it.
  tr.setSelection(TextSelection.near(tr.doc.resolve(tr.mapping.map(position))));
  if (!fitLines(tr, slice, view.dragging ? findCutEnds(slice, selection) : WHOLE_LINES)) return false;
  if (view.dragging) {
    // The last step's map gives the range of what was put in, in the new text.
    tr.mapping.maps.at(-1)?.forEach((_from, _to, start, end) => {
      tr.setSelection(TextSelection.between(tr.doc.resolve(start), tr.doc.resolve(end)));
    });
  }
  view.focus();
  view.dispatch(tr.setMeta('uiEvent', 'drop'));
  return true;
}

/** Nobody goes on writing in the line that would be left of whole ones. */
function takeAway(tr: Transaction, selection: Selection): void {
  const { $from, $to } = selection;
  const lines = $from.blockRange($to);
  // Each level opened adds one to position and depth alike. From the first of two items, position
  // 3 at depth 3 matches start 1 at depth 1.
  const isWhole =
    lines &&
    $from.pos - $from.depth === lines.start - lines.depth &&
    $to.pos + $to.depth === lines.end + lines.depth;
  const { from, to } = findMeant(selection);
  if (isWhole) tr.deleteRange(lines.start, lines.end);
  else if (from < selection.from || to < selection.to) tr.deleteRange(from, to);
  else tr.deleteSelection();
}
