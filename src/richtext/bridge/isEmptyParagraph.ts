import type { Node } from '@tiptap/pm/model';

/** Blanks and line breaks alone can't be stored, so a paragraph of them is empty too. */
export function isEmptyParagraph(node: Node): boolean {
  return node.type.name === 'paragraph' && node.children.every(isBlank);
}

export function isBlank({ type, text, marks }: Node): boolean {
  if (text === undefined) return type.name === 'hardBreak';
  return (
    /^[ \t\n\u00a0\u200b]*$/.test(text) && !marks.some((mark) => /^(?:literal|code)$/.test(mark.type.name))
  );
}
