import type { Editor } from '@tiptap/core';
import { pasteByKeys } from '../../../utils/dom/pasteByKeys';
import { beginPaste } from '../../editor/writeBehindBlocks';
import { selectTag } from '../../extensions/calloutDecoration';
import { insertPastedText } from '../../paste/insertPastedText';
import { cutsSelection } from '../../todos/oneLinePerTodo';
import { copySlice } from '../copySlice';

export function copySelection({ view, state }: Editor): Promise<void> {
  return copySlice(view, state.selection.content());
}

/** Deletes nothing but what the clipboard has taken. */
export async function cutSelection(editor: Editor): Promise<void> {
  selectTag(editor.view);
  const { selection, doc } = editor.state;
  if (selection.empty || !navigator.clipboard) return;
  cutsSelection();
  await copySelection(editor);
  if (editor.isDestroyed || !editor.state.selection.eq(selection) || !editor.state.doc.eq(doc)) return;
  editor.chain().focus().deleteSelection().setMeta('uiEvent', 'cut').run();
}

export async function pasteClipboard({ view }: Editor): Promise<void> {
  view.focus();
  // Shift+F10 opens the menu, which gets the release of the key. The view would take it for held, and paste plain text.
  view.dom.dispatchEvent(new KeyboardEvent('keyup', { key: 'Shift', keyCode: 16 }));
  await pasteByKeys(view.dom);
}

export async function pastePlainText({ view }: Editor): Promise<void> {
  const text = await navigator.clipboard?.readText();
  if (!text || view.isDestroyed) return;
  beginPaste(view);
  insertPastedText(view, text, { plain: true });
  view.focus();
}
