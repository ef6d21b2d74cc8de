/*
 * Makes a short-lived editor with the schema and clipboard serializers, turns the title and the
 * Markdown into blocks, and lets copySlice write both clipboard forms from them.
 */
import { Editor } from '@tiptap/core';
import { Fragment, Slice } from '@tiptap/pm/model';
import { unlinkTasks } from '../../../common/markdown/tasks';
import { clipboardMarkdown } from '../bridge/clipboardMarkdown';
import { markdownToFragment } from '../bridge/readMarkdown';
import { copiedHtml } from '../extensions/copiedHtml';
import { schemaExtensions } from '../schema/schemaExtensions';
import { TodoListEmbed } from '../todos/TodoListEmbed';
import { copySlice } from './copySlice';

/** Copies a stored text that no editor shows as one would: as it reads, and with its formats. */
export async function copyMarkdown(title: string, markdown: string): Promise<void> {
  const editor: Editor = new Editor({
    extensions: schemaExtensions([copiedHtml, TodoListEmbed]),
    editorProps: { clipboardTextSerializer: (slice) => clipboardMarkdown(editor, slice) },
  });
  const { schema, view } = editor;
  const text = markdownToFragment(schema, unlinkTasks(markdown));
  // The title becomes a text node without being parsed. ProseMirror refuses empty text nodes, so
  // an empty title gets no paragraph.
  const blocks = [...(title ? [schema.node('paragraph', null, schema.text(title))] : []), ...text.content];
  try {
    // Awaited inside the try, so the editor is destroyed after the copy has ended, also when it
    // fails.
    await copySlice(view, new Slice(Fragment.fromArray(blocks), 0, 0));
  } finally {
    editor.destroy();
  }
}
