import { Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { hiddenLength } from '../extensions/calloutDecoration';
import { beginsLine } from '../paste/cutEnds';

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
  const { selection } = tr;
  const { $from, to, empty } = selection;
  if (empty || !beginsLine($from)) return false;
  leaveLineBelow(tr);
  // A picture above the next line was selected, too.
  let leavesBlock = false;
  tr.doc.nodesBetween(tr.selection.to, to, ({ isAtom, isBlock }) => {
    leavesBlock ||= isAtom && isBlock;
  });
  if (leavesBlock) tr.setSelection(selection);
  return !tr.selection.eq(selection);
}
