import type { Node } from '@tiptap/pm/model';
import { type EditorState, NodeSelection } from '@tiptap/pm/state';
import {
  type BookmarkDraft,
  collapseWhitespace,
  firstLineExcerpt,
  selectedPlace,
} from '../../../editor/navigator/excerpts';
import { textAttribute } from '../../schema/attributes';

/** Nothing when no text stands at the selection or after it. */
export function bookmarkAtSelection({ selection, doc }: EditorState): BookmarkDraft | null {
  if (selection instanceof NodeSelection && selection.node.type.name === 'image') {
    const source = textAttribute(selection.node, 'src');
    const label =
      collapseWhitespace(textAttribute(selection.node, 'alt')) || source.slice(source.lastIndexOf('/') + 1);
    return source ? { label, anchorText: source } : null;
  }
  const { from, to } = selection;
  const textUntil = (end: number) => doc.textBetween(0, end, '\n', '\n');
  const words = selectedPlace(textUntil(doc.content.size), textUntil(from).length, textUntil(to).length);
  const text = firstLineExcerpt(firstTextFrom(doc, from));
  return words ?? (text ? { label: text, anchorText: text } : null);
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
