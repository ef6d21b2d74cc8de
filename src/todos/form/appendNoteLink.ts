import type { Editor } from '@tiptap/core';
import { appLink, itemRef, type LinkedItem } from '../../utils/links/itemLinks';

/** Ends the text with a link to the note, and an empty line in which one can go on writing. */
export function appendNoteLink(editor: Editor, note: LinkedItem): void {
  const link = { type: 'link', attrs: { href: appLink('note', itemRef(note)) } };
  const paragraphs = [
    { type: 'paragraph', content: [{ type: 'text', text: note.title || '未命名', marks: [link] }] },
    { type: 'paragraph' },
  ];
  const end = editor.state.doc.content.size;
  editor
    .chain()
    .insertContentAt({ from: editor.isEmpty ? 0 : end, to: end }, paragraphs)
    .scrollIntoView()
    .run();
}
