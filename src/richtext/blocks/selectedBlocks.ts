import type { Node } from '@tiptap/pm/model';
import type { Selection } from '@tiptap/pm/state';
import { isEmptyParagraph } from '../bridge/isEmptyParagraph';
import { isList } from '../bridge/writing/listRules';

export interface SelectedBlocks {
  readonly from: number;
  readonly to: number;
  readonly blocks: readonly Node[];
}

/**
 * The blocks side by side that the selection touches, with all of a list in which it begins. Nothing, if it stays within a line
 * or goes over the cells of a table.
 */
export function findSelectedBlocks({ $from, $to, ranges }: Selection): SelectedBlocks | undefined {
  const range = $from.blockRange($to);
  if (!range || ranges.length > 1 || ($from.parent.isTextblock && $from.sameParent($to))) return undefined;
  let { depth } = range;
  const isWithinList = () =>
    isList($from.node(depth)) || (isItem($from.node(depth)) && $from.index(depth) === 0);
  while (isWithinList()) depth -= 1;
  const first = $from.index(depth);
  return trimBlocks(
    {
      from: $from.posAtIndex(first, depth),
      blocks: $from.node(depth).children.slice(first, $to.indexAfter(depth)),
    },
    // The whole note ends with an empty line.
    (block) => !isEmptyParagraph(block),
  );
}

/** Without those at both ends that aren't meant. */
export function trimBlocks(
  { from, blocks }: Omit<SelectedBlocks, 'to'>,
  isMeant: (block: Node) => boolean,
): SelectedBlocks {
  const first = blocks.findIndex(isMeant);
  const meant = first === -1 ? [] : blocks.slice(first, blocks.findLastIndex(isMeant) + 1);
  const start = from + sizeOf(blocks.slice(0, Math.max(first, 0)));
  return { from: start, to: start + sizeOf(meant), blocks: meant };
}

/** The attributes of a list that goes on from the item. */
export function restOfList({ attrs }: Node, index: number): Node['attrs'] {
  return attrs.start === undefined ? attrs : { ...attrs, start: attrs.start + index };
}

function sizeOf(blocks: readonly Node[]): number {
  return blocks.reduce((size, { nodeSize }) => size + nodeSize, 0);
}

function isItem({ type }: Node): boolean {
  return type.name === 'listItem' || type.name === 'taskItem';
}
