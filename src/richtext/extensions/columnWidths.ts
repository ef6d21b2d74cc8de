import { Extension } from '@tiptap/core';
import { TableView } from '@tiptap/extension-table';
import type { Node } from '@tiptap/pm/model';
import { Plugin, Selection } from '@tiptap/pm/state';
import { columnResizingPluginKey } from '@tiptap/pm/tables';
import type { EditorView } from '@tiptap/pm/view';
import { listCellWords } from '../../markdown/text/cellWords';

/** The standard view leaves a column the width that was undone, and breaks numbers where there are many columns. */
export class NoteTableView extends TableView {
  constructor(...args: ConstructorParameters<typeof TableView>) {
    super(...args);
    this.keepWordsWhole();
  }

  override update(node: Node): boolean {
    for (const column of this.columns) column.style.width = '';
    const isUpdated = super.update(node);
    this.keepWordsWhole();
    return isUpdated;
  }

  private get columns(): readonly HTMLElement[] {
    return [...this.colgroup.querySelectorAll('col')];
  }

  /** The columns that nobody has set share the width equally, so each must have room for the longest word. */
  private keepWordsWhole(): void {
    const widths = this.columns.map(({ style }) => Number.parseFloat(style.width) || 0);
    const unset = widths.filter((width) => width === 0).length;
    const set = widths.reduce((sum, width) => sum + width, 0);
    const column = `max(${this.cellMinWidth}px, ${findLongestWord(this.node)}ch + 2.5em)`;
    this.dom.style.setProperty('--least-table-width', `calc(${set}px + ${unset} * ${column})`);
  }
}

function findLongestWord(table: Node): number {
  let longest = 0;
  table.descendants((node) => {
    if (node.attrs.colspan > 1 || node.attrs.colwidth) return false;
    if (node.isTextblock) longest = Math.max(longest, measureLongestWord(node));
    return !node.isTextblock;
  });
  return longest;
}

/** While one types in a table of thousands of cells, the others stay the same. */
const measured = new WeakMap<Node, number>();

function measureLongestWord(block: Node): number {
  const known = measured.get(block);
  if (known !== undefined) return known;
  const words = listCellWords(block.textBetween(0, block.content.size, '', ' '));
  const longest = Math.max(0, ...words.map(({ length, staysWhole }) => (staysWhole ? length : 0)));
  measured.set(block, longest);
  return longest;
}

/** A click on the border between two columns that drags nothing sets no widths. It leads into the text, as any other. */
export const columnWidths = Extension.create({
  name: 'columnWidths',
  // Ahead of the table's own handler, which keeps the press from all others.
  priority: 1100,
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleDOMEvents: {
          mousedown: (view, press) => {
            const border = columnResizingPluginKey.getState(view.state)?.activeHandle ?? -1;
            if (border < 0) return false;
            const release = ({ clientX }: MouseEvent) => {
              if (clientX === press.clientX) endClick(view, press);
            };
            window.addEventListener('mouseup', release, { once: true, capture: true });
            return false;
          },
        },
      },
    }),
  ],
});

function endClick(view: EditorView, { button, clientX, clientY }: MouseEvent): void {
  if (view.isDestroyed) return;
  const { tr } = view.state;
  const place = button === 0 ? view.posAtCoords({ left: clientX, top: clientY }) : null;
  if (place) tr.setSelection(Selection.near(tr.doc.resolve(place.pos)));
  view.dispatch(tr.setMeta(columnResizingPluginKey, { setDragging: null }));
  if (place) view.focus();
}
