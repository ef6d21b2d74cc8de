import { Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';

/** What is typed before a line's first words is like them. Before code it is text: one writes it to say what the code is. */
export const wordsBeforeCode = Extension.create({
  name: 'wordsBeforeCode',
  addProseMirrorPlugins: () => [
    new Plugin({
      appendTransaction: (_changes, _before, { selection: { empty, $from }, storedMarks, schema, tr }) => {
        const isAtStart = empty && !storedMarks && $from.parentOffset === 0;
        const code = isAtStart && schema.marks.code?.isInSet($from.marks());
        return code ? tr.removeStoredMark(code) : null;
      },
    }),
  ],
});
