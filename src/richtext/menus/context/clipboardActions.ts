import type { Editor } from '@tiptap/core';
import { handleEditorPaste } from '../../paste/handleEditorPaste';
import { insertPastedText } from '../../paste/insertPastedText';
import { isCopiedFromEditor } from '../../paste/sanitizePastedHtml';
import { cutsSelection } from '../../todos/oneLinePerTodo';
import { copySlice } from '../copySlice';

export function copySelection({ view, state }: Editor): Promise<void> {
  return copySlice(view, state.selection.content());
}

/** Deletes nothing but what the clipboard has taken. */
export async function cutSelection(editor: Editor): Promise<void> {
  const { selection, doc } = editor.state;
  if (selection.empty || !navigator.clipboard) return;
  cutsSelection();
  await copySelection(editor);
  if (editor.isDestroyed || !editor.state.selection.eq(selection) || !editor.state.doc.eq(doc)) return;
  editor.chain().focus().deleteSelection().setMeta('uiEvent', 'cut').run();
}

/** As by the keys: what was copied here keeps its formatting, and Markdown is read as such. */
export async function pasteClipboard(editor: Editor): Promise<void> {
  const html = await readHtml();
  const text = await navigator.clipboard?.readText();
  if (editor.isDestroyed) return;
  if (isCopiedFromEditor(html)) pasteOwn(editor, { 'text/plain': text, 'text/html': html });
  else if (text) pasteText(editor, text);
}

export async function pastePlainText({ view }: Editor): Promise<void> {
  const text = await navigator.clipboard?.readText();
  if (text && !view.isDestroyed && insertPastedText(view, text, { plain: true })) view.focus();
}

async function readHtml(): Promise<string> {
  const type = 'text/html';
  const items = (await navigator.clipboard?.read()) ?? [];
  const blob = await items.find(({ types }) => types.includes(type))?.getType(type);
  return (await blob?.text()) ?? '';
}

function pasteOwn({ view }: Editor, forms: Readonly<Record<string, string>>): void {
  view.focus();
  // Shift+F10 opens the menu, which gets the release of the key. The view would take it for held, and paste plain text.
  view.dom.dispatchEvent(new KeyboardEvent('keyup', { key: 'Shift', keyCode: 16 }));
  view.dom.dispatchEvent(pasteEvent(forms));
}

function pasteText(editor: Editor, text: string): void {
  editor.view.focus();
  handleEditorPaste(editor, pasteEvent({ 'text/plain': text }));
}

function pasteEvent(forms: Readonly<Record<string, string>>): ClipboardEvent {
  const clipboardData = new DataTransfer();
  for (const [type, form] of Object.entries(forms)) clipboardData.setData(type, form);
  return new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
}
