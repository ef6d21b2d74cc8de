import { Mark } from '@tiptap/core';

/**
 * On a character that the note spelled with a backslash or as an entity, where the bare one would mean something else:
 * the "#" of `\#tag`, the brackets of `\[\[x]]`, `&nbsp;`. It is written that way again.
 */
export const Literal = Mark.create({
  name: 'literal',
  inclusive: false,
  keepOnSplit: false,
  parseHTML: () => [{ tag: 'span[data-literal]' }],
  renderHTML: () => ['span', { 'data-literal': '' }, 0],
});
