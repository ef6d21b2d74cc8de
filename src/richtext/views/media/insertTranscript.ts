import type { Editor } from '@tiptap/core';

/** Writes what a recording says as a paragraph of its own. The caret stays: the user may be writing elsewhere by now. */
export function insertTranscript(editor: Editor, position: number, text: string): boolean {
  const paragraph = { type: 'paragraph', content: [{ type: 'text', text }] };
  return editor.commands.insertContentAt(position, paragraph, { updateSelection: false });
}
