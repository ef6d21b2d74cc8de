import type { Editor, EditorEvents } from '@tiptap/core';
import { notifyWithAction } from '../../ui/notify/notify';
import { markdownToSlice } from '../bridge/readMarkdown';
import { WHOLE_LINES } from './cutEnds';
import { insertLines } from './insertLines';
import { dispatchPaste, insertPastedText } from './insertPastedText';
import { normalizeLineEndings } from './pasteParser';

/** Inserts text as what its Markdown means, and offers to take it as it stands instead. */
export function pasteMarkdown(editor: Editor, text: string): void {
  const { view, state } = editor;
  const { tr } = state;
  insertLines(tr, markdownToSlice(state.schema, normalizeLineEndings(text)), WHOLE_LINES);
  dispatchPaste(view, tr);

  let isUnchanged = true;
  const noteEdit = ({ transaction }: EditorEvents['transaction']) => {
    if (!transaction.docChanged || transaction.getMeta('wikiLinkRescan')) return;
    isUnchanged = false;
    editor.off('transaction', noteEdit);
  };
  editor.on('transaction', noteEdit);

  const keepOriginal = () => {
    if (!isUnchanged || editor.isDestroyed || !editor.commands.undo()) return;
    // Undo leaves the marks that the pasted words have had.
    view.dispatch(view.state.tr.setStoredMarks(state.storedMarks));
    insertPastedText(view, text);
    view.focus();
  };
  notifyWithAction('已按 Markdown 格式粘贴', { label: '保持原文', onClick: keepOriginal }, 'info');
}
