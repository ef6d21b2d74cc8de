import { Editor } from '@tiptap/core';
import type { Slice } from '@tiptap/pm/model';
import { sliceToMarkdown } from '../bridge/clipboardMarkdown';
import { schemaExtensions } from '../schema/schemaExtensions';
import { TodoListEmbed } from '../todos/TodoListEmbed';

/** The Markdown of what was copied in a rich-text editor, as that would store it. */
export function copiedToMarkdown(html: string): string {
  let copied: Slice | undefined;
  const editor = new Editor({
    extensions: schemaExtensions([TodoListEmbed]),
    editorProps: {
      handlePaste: (_view, _event, slice) => {
        copied = slice;
        return true;
      },
    },
  });
  try {
    editor.view.pasteHTML(html);
    return copied ? sliceToMarkdown(editor.schema, copied) : '';
  } finally {
    editor.destroy();
  }
}
