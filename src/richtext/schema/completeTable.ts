import { Fragment, type Node } from '@tiptap/pm/model';
import { TableMap } from '@tiptap/pm/tables';

/**
 * Gives every place of a table a cell. Those from the web have rows of different lengths, which the editor would fill up at the
 * first key, and a short first row from the front.
 */
export function completeTable(table: Node): Node {
  const map = TableMap.get(table);
  if (!map.problems) return table;
  const width = countColumns(map);
  /** By rows, the columns that have a cell. One can reach down into the rows below. */
  const taken = table.children.map(() => new Set<number>());
  const completeRow = (row: Node, index: number): Node => {
    const columns = taken[index] ?? new Set();
    const findFree = (column = 0): number => (columns.has(column) ? findFree(column + 1) : column);
    const cells = row.children.map((cell) => {
      const first = findFree();
      let end = first + 1;
      while (end < Math.min(width, first + cell.attrs.colspan) && !columns.has(end)) end++;
      const rows = taken.slice(index, index + cell.attrs.rowspan);
      for (const reached of rows) for (let column = first; column < end; column++) reached.add(column);
      const attrs = { ...cell.attrs, colspan: end - first, rowspan: rows.length, colwidth: null };
      return cell.type.create(attrs, cell.content);
    });
    const type = row.lastChild?.type ?? table.type.schema.nodes.tableCell;
    const missing = Array.from({ length: width - columns.size }, () => type?.createAndFill() ?? []);
    return row.copy(Fragment.fromArray([...cells, ...missing.flat()]));
  };
  return table.copy(Fragment.fromArray(table.children.map(completeRow)));
}

/** Those in which a cell begins: a title can span a hundred columns where the table has three. */
function countColumns({ map, width }: TableMap): number {
  const seen = new Set<number>();
  let columns = 1;
  for (const [place, cell] of map.entries()) {
    // Nothing stands at a place with the position 0.
    if (cell === 0 || seen.has(cell)) continue;
    seen.add(cell);
    columns = Math.max(columns, (place % width) + 1);
  }
  return columns;
}

/** Those that the edges of the selection have cut are left as they are. */
export function completeTables(content: Fragment, openStart: number, openEnd: number): Fragment {
  const last = content.childCount - 1;
  return Fragment.fromArray(
    content.content.map((node, index) => {
      const start = index === 0 ? openStart : 0;
      const end = index === last ? openEnd : 0;
      if (node.type.name === 'table') return start + end > 0 ? node : completeTable(node);
      return node.inlineContent ? node : node.copy(completeTables(node.content, start - 1, end - 1));
    }),
  );
}
