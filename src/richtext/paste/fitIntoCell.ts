import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model';
import { isInCell, toCellContent } from '../schema/cells';
import { withoutLineBelow } from './cutEnds';

/** What comes into a cell. Cells go in as such. */
export function fitIntoCell(slice: Slice, $at: ResolvedPos): Slice {
  const { content: copied } = slice;
  if (!isInCell($at) || copied.firstChild?.type.spec.tableRole || copied.firstChild?.isInline) return slice;
  if (toCellContent(copied) === copied) return slice;
  const lines = withoutLineBelow(copied);
  const words = findOnlyLine(lines);
  const content = words
    ? Fragment.from($at.doc.type.schema.node('paragraph', null, words.content))
    : toCellContent(lines);
  // Words go on in the line of the caret, and an item or a line of code doesn't.
  const isText = words || /^(?:paragraph|heading|blockquote)$/.test(copied.firstChild?.type.name ?? '');
  // Lines that were copied whole stay such.
  if (isText && !lines.eq(copied))
    return new Slice(content.addToEnd($at.doc.type.schema.node('paragraph')), 1, 1);
  const openness = (node: Node | null) => (node?.isTextblock ? 1 : 0);
  return new Slice(content, isText ? openness(content.firstChild) : 0, openness(content.lastChild));
}

/** Of a single item, the cell gets the words without its sign. */
function findOnlyLine({ firstChild, childCount }: Fragment): Node | undefined {
  if (childCount !== 1 || !firstChild || firstChild.isLeaf || firstChild.type.spec.code) return undefined;
  return firstChild.isTextblock ? firstChild : findOnlyLine(firstChild.content);
}
