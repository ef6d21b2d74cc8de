import { NodeSelection, Selection, type Transaction } from '@tiptap/pm/state';
import type { Mapping } from '@tiptap/pm/transform';
import { isNewBlock, leaveSelectedBlock } from './carets';

/**
 * The caret goes behind what a change has just put in: not into its last cell, its code or the text below, and nothing of it
 * stays selected.
 */
export function leaveInserted(tr: Transaction, change: Mapping = tr.mapping): void {
  let end: number | undefined;
  change.maps.at(-1)?.forEach((_from, _to, _start, newEnd) => {
    end ??= newEnd;
  });
  if (end === undefined) return;
  select(tr, Selection.near(tr.doc.resolve(end), -1));
  const { $head } = tr.selection;
  for (let depth = 1; depth <= $head.depth; depth++) {
    const { code, tableRole } = $head.node(depth).type.spec;
    if (!(code || tableRole === 'table') || !isNewBlock(change, $head.before(depth))) continue;
    tr.setSelection(NodeSelection.create(tr.doc, $head.before(depth)));
    break;
  }
  leaveSelectedBlock(tr, change);
}

/** A change of the selection forgets with which marks one writes on. */
function select(tr: Transaction, selection: Selection): void {
  if (!selection.eq(tr.selection)) tr.setSelection(selection);
}
