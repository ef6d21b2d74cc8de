import type { Fragment, Node, Slice } from '@tiptap/pm/model';
import { CellSelection, isInTable } from '@tiptap/pm/tables';
import type { EditorView } from '@tiptap/pm/view';
import { dispatchPaste, openSlice } from './insertPastedText';

/** One cell that is pasted into the text of another is text. The table's own way would replace all that stands there. */
export function pasteSingleCell(view: EditorView, { content }: Slice): boolean {
  const { state } = view;
  if (state.selection instanceof CellSelection || !isInTable(state)) return false;
  const cell = findOnlyCell(content);
  if (!cell) return false;
  dispatchPaste(view, state.tr.replaceSelection(openSlice(cell.children)));
  return true;
}

function findOnlyCell({ childCount, firstChild }: Fragment): Node | undefined {
  const role: unknown = firstChild?.type.spec.tableRole;
  if (!firstChild || childCount !== 1 || !role) return undefined;
  return role === 'table' || role === 'row' ? findOnlyCell(firstChild.content) : firstChild;
}
