import { Extension } from '@tiptap/core';
import { TableView } from '@tiptap/extension-table';
import type { Node } from '@tiptap/pm/model';
import { Plugin, Selection } from '@tiptap/pm/state';
import { columnResizingPluginKey } from '@tiptap/pm/tables';
import type { EditorView } from '@tiptap/pm/view';

/** The standard view leaves a column the width that was undone. */
export class UndoableTableView extends TableView {
  override update(node: Node): boolean {
    for (const column of this.colgroup.children) {
      if (column instanceof HTMLElement) column.style.width = '';
    }
    return super.update(node);
  }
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
