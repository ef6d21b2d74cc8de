import type { Editor } from '@tiptap/core';
import { clipboardMarkdown } from '../../bridge/clipboardMarkdown';
import { handleEditorPaste } from '../../paste/handleEditorPaste';
import { insertPastedText } from '../../paste/insertPastedText';
import { copyText } from '../copyText';

export function copySelection(editor: Editor): Promise<void> {
  return copyText(clipboardMarkdown(editor));
}

/** Deletes nothing but what the clipboard has taken. */
export async function cutSelection(editor: Editor): Promise<void> {
  const { selection, doc } = editor.state;
  if (selection.empty || !navigator.clipboard) return;
  await copySelection(editor);
  if (editor.isDestroyed || !editor.state.selection.eq(selection) || !editor.state.doc.eq(doc)) return;
  editor.chain().focus().deleteSelection().run();
}

/** Hands the clipboard's text to one of the two ways of pasting. */
export async function pasteWith(
  editor: Editor,
  paste: (editor: Editor, text: string) => void,
): Promise<void> {
  const text = await navigator.clipboard?.readText();
  if (text && !editor.isDestroyed) paste(editor, text);
}

/** As by the keys: Markdown is read as such. */
export function pasteText(editor: Editor, text: string): void {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', text);
  editor.view.focus();
  handleEditorPaste(editor, new ClipboardEvent('paste', { clipboardData }));
}

export function pastePlainText({ view }: Editor, text: string): void {
  if (insertPastedText(view, text, { plain: true })) view.focus();
}
