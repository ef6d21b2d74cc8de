import type { Slice } from '@tiptap/pm/model';
import { type EditorState, TextSelection, type Transaction } from '@tiptap/pm/state';
import { CellSelection, handlePaste } from '@tiptap/pm/tables';
import type { EditorView } from '@tiptap/pm/view';

/** Cells that are pasted into a table would stay selected, and the next key would empty them all. */
export function pasteCells(view: EditorView, event: ClipboardEvent, slice: Slice): boolean {
  if (!handlePaste(view, event, slice)) return false;
  const { selection, tr } = view.state;
  if (selection instanceof CellSelection) {
    const last = Math.max(...selection.ranges.map(({ $to }) => $to.pos));
    view.dispatch(tr.setSelection(TextSelection.near(tr.doc.resolve(last), -1)));
  }
  return true;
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
