import { Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { hiddenLength } from '../extensions/calloutDecoration';

/** Lines are mostly selected up to the start of the next one, which is not meant. */
export function leaveLineBelow(tr: Transaction): void {
  const { $from, $to } = tr.selection;
  const isMeant = $from.sameParent($to) || $to.parentOffset > hiddenLength($to);
  if (isMeant || !(tr.selection instanceof TextSelection)) return;
  const end = Selection.findFrom(tr.doc.resolve($to.before()), -1, true);
  if (end && end.to >= $from.pos) tr.setSelection(TextSelection.create(tr.doc, $from.pos, end.to));
}

/** Likewise for words that take the place of whole lines. Answers whether there are any. */
export function leaveSelectedLine(tr: Transaction): boolean {
  const { $from, empty } = tr.selection;
  if (!empty && $from.parentOffset <= hiddenLength($from)) leaveLineBelow(tr);
  return tr.selectionSet;
}
