import { Fragment, type Node, type Schema, Slice } from '@tiptap/pm/model';
import { isEmptyParagraph } from './isEmptyParagraph';
import { readSource } from './reading/readSource';

/** The blocks of a stored text, to be put into a document. Blank lines before and behind them are left out. */
export function markdownToFragment(schema: Schema, text: string): Fragment {
  const { nodes } = readSource(schema, text);
  const hasContent = (node: Node) => !isEmptyParagraph(node);
  return Fragment.fromArray(nodes.slice(nodes.findIndex(hasContent), nodes.findLastIndex(hasContent) + 1));
}

/** For `replaceSelection`: a paragraph at either end joins the text at the caret. */
export function markdownToSlice(schema: Schema, text: string): Slice {
  const content = markdownToFragment(schema, text);
  const openness = (node: Node | null) => (node?.type.name === 'paragraph' ? 1 : 0);
  return new Slice(content, openness(content.firstChild), openness(content.lastChild));
}
