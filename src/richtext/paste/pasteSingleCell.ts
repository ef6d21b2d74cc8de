import type { Fragment, Node, Slice } from '@tiptap/pm/model';
import { CellSelection } from '@tiptap/pm/tables';
import type { EditorView } from '@tiptap/pm/view';
import { dispatchPaste, openSlice } from './insertPastedText';

/**
 * A single cell is pasted as the text in it. It would become a table of its own, or replace all that stands in the cell
 * where it is pasted.
 */
export function pasteSingleCell(view: EditorView, { content }: Slice): boolean {
  const { state } = view;
  if (state.selection instanceof CellSelection) return false;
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
