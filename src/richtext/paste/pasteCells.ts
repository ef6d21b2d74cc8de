import type { Node, Slice } from '@tiptap/pm/model';
import { type EditorState, TextSelection, type Transaction } from '@tiptap/pm/state';
import { __pastedCells, addRow, CellSelection, handlePaste, selectedRect, TableMap } from '@tiptap/pm/tables';
import type { EditorView } from '@tiptap/pm/view';

interface Pasted {
  readonly caret: number;
  readonly left: number;
  readonly bottom: number;
}

/** By the text in which the last ones were put: who pastes once more means rows below them, and not what begins at their last cell. */
const lastPasted = new WeakMap<Node, Pasted>();

/** Cells that are pasted into a table would stay selected, and the next key would empty them all. */
export function pasteCells(view: EditorView, event: ClipboardEvent, slice: Slice): boolean {
  addRowsBelow(view, slice);
  if (!handlePaste(view, event, slice)) return false;
  if (!(view.state.selection instanceof CellSelection)) return true;
  const { selection, tr } = view.state;
  const { left, bottom } = selectedRect(view.state);
  const last = Math.max(...selection.ranges.map(({ $to }) => $to.pos));
  view.dispatch(tr.setSelection(TextSelection.near(tr.doc.resolve(last), -1)));
  lastPasted.set(view.state.doc, { caret: view.state.selection.from, left, bottom });
  return true;
}

function addRowsBelow(view: EditorView, slice: Slice): void {
  const { doc, selection, tr } = view.state;
  const last = lastPasted.get(doc);
  const cells = last?.caret === selection.from && selection.empty ? __pastedCells(slice) : null;
  if (!last || !cells) return;
  const rect = selectedRect(view.state);
  for (let added = 0; added < cells.height; added++) addRow(tr, rect, last.bottom);
  const map = TableMap.get(tr.doc.nodeAt(rect.tableStart - 1) ?? rect.table);
  const first = map.map[last.bottom * map.width + last.left] ?? 0;
  view.dispatch(tr.setSelection(TextSelection.near(tr.doc.resolve(rect.tableStart + first + 1))));
}

/** Cells that were cut stay selected, as those that were emptied do. What is pasted at once would cover others beside them. */
export function keepCutCells(
  changes: readonly Transaction[],
  { selection }: EditorState,
  { doc, tr }: EditorState,
) {
  const cut = changes.find((change) => change.getMeta('uiEvent') === 'cut');
  return cut && selection instanceof CellSelection ? tr.setSelection(selection.map(doc, cut.mapping)) : null;
}
