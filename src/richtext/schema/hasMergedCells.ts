/*
 * True once one cell spans several columns or rows; an empty table has none.
 */
import type { Node } from '@tiptap/pm/model';

export function hasMergedCells(table: Node): boolean {
  return table.children.some((row) =>
    row.children.some(({ attrs: { colspan, rowspan } }) => colspan > 1 || rowspan > 1),
  );
}
