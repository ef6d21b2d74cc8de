import type { Node } from '@tiptap/pm/model';
import { type EditorState, NodeSelection } from '@tiptap/pm/state';
import { collapseWhitespace, firstLineExcerpt } from '../../../editor/navigator/excerpts';
import { textAttribute } from '../../schema/attributes';

export interface BookmarkDraft {
  readonly label: string;
  /** What the place is found by. */
  readonly anchorText: string;
}

/** Nothing when no text stands at the selection or after it. */
export function bookmarkAtSelection({ selection, doc }: EditorState): BookmarkDraft | null {
  if (selection instanceof NodeSelection && selection.node.type.name === 'image') {
    const source = textAttribute(selection.node, 'src');
    const label =
      collapseWhitespace(textAttribute(selection.node, 'alt')) || source.slice(source.lastIndexOf('/') + 1);
    return source ? { label, anchorText: source } : null;
  }
  const { from, to } = selection;
  const text =
    firstLineExcerpt(doc.textBetween(from, to, '\n', '\n')) || firstLineExcerpt(firstTextFrom(doc, from));
  return text ? { label: text, anchorText: text } : null;
}

/** That of the block around the position, or else of the next one that has any. */
function firstTextFrom(doc: Node, position: number): string {
  let text = '';
  doc.nodesBetween(position, doc.content.size, (node) => {
    if (node.isTextblock) text ||= collapseWhitespace(node.textContent);
    return text === '';
  });
  return text;
}
