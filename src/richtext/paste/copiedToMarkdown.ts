/*
 * Reads copied HTML through a temporary editor, so that it passes the same cleaning and schema as
 * a paste. The paste handler keeps the parsed slice, which is then written as Markdown.
 */
import { Editor } from '@tiptap/core';
import type { Slice } from '@tiptap/pm/model';
import { sliceToMarkdown } from '../bridge/clipboardMarkdown';
import { schemaExtensions } from '../schema/schemaExtensions';
import { TodoListEmbed } from '../todos/TodoListEmbed';
import { sanitizePastedHtml } from './sanitizePastedHtml';

/** The Markdown of what was copied in a note, as a rich-text editor would store it. */
export function copiedToMarkdown(html: string): string {
  let copied: Slice | undefined;
  const editor = new Editor({
    extensions: schemaExtensions([TodoListEmbed]),
    editorProps: {
      transformPastedHTML: sanitizePastedHtml,
      handlePaste: (_view, _event, slice) => {
        copied = slice;
        // Tells ProseMirror that the paste is dealt with, so nothing is inserted.
        return true;
      },
    },
  });
  try {
    editor.view.pasteHTML(html);
    return copied ? sliceToMarkdown(editor.schema, copied) : '';
  } finally {
    // Also runs when parsing or writing throws, so no editor is left behind.
    editor.destroy();
  }
}
