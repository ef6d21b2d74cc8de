import { Code } from '@tiptap/extension-code';

/** Code may be bold or a link, as in Markdown. */
export const NoteCode = Code.extend({ excludes: '', keepOnSplit: false }).configure({
  HTMLAttributes: { spellcheck: 'false' },
});
