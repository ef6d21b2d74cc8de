/*
 * Treats the direct children of the document as movable blocks, known by ids made from their
 * positions. Measuring hands out these ids together with boxes, and a move looks them up again in
 * the document of that moment, so an id from before an edit that shifted its block finds nothing.
 * A move puts the reordered nodes in place of the whole content in a single step.
 */
import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { clamp } from '../../utils/clamp';
import { commitBlocks } from './chosenBlocks';
import type { BlockRange } from './currentBlock';

interface TopLevelBlock extends BlockRange {
  /** Changes with every edit before the block or in it. */
  readonly id: string;
}

/** Its box is measured from the start of what scrolls. */
export type MeasuredBlock = TopLevelBlock & Readonly<Record<'top' | 'left' | 'width' | 'height', number>>;

/** Those that have a box. */
export function measureTopLevelBlocks(editor: Editor, container: HTMLElement | null): MeasuredBlock[] {
  if (editor.isDestroyed || !container) return [];
  const frame = container.getBoundingClientRect();
  // Where the scrolled content begins on screen. With the frame at 100 and 300 scrolled this is
  // -200, so a block seen at 150 gets a top of 350, whatever the scroll position.
  const origin = { top: frame.top - container.scrollTop, left: frame.left - container.scrollLeft };
  return topLevelBlocks(editor.state.doc).flatMap((block) => {
    const element = editor.view.nodeDOM(block.from);
    if (!(element instanceof Element)) return [];
    const { top, left, width, height } = element.getBoundingClientRect();
    return width || height
      ? { ...block, top: top - origin.top, left: left - origin.left, width, height }
      : [];
  });
}

/** Answers whether anything moved. `dropIndex` counts the blocks that stay; one without a box keeps its place. */
export function moveTopLevelBlocks(
  editor: Editor,
  blocks: readonly Pick<TopLevelBlock, 'id'>[],
  movingIds: readonly string[],
  dropIndex: number,
): boolean {
  const all = topLevelBlocks(editor.state.doc);
  const [shownIds, moves] = [new Set(blocks.map(({ id }) => id)), new Set(movingIds)];
  const shown = all.filter(({ id }) => shownIds.has(id));
  const moving = shown.filter(({ id }) => moves.has(id));
  const staying = shown.filter(({ id }) => !moves.has(id));
  const target = clamp(dropIndex, 0, staying.length);
  const [first] = moving;
  if (!first || target === shown.indexOf(first)) return false;

  // With a, b, c, d shown, b moving and a target of 2, this gives a, c, b, d. Moving blocks that
  // stood apart come together in document order.
  const queue = staying.toSpliced(target, 0, ...moving).values();
  // The queue holds as many blocks as there are shown slots. For a, x, b with x not shown, moving
  // a to 1 gives b, x, a.
  const order = all.map((block) => (shownIds.has(block.id) && queue.next().value) || block);
  // The sizes of all that now precedes the first moved block add up to its new position.
  const start = order.slice(0, order.indexOf(first)).reduce((sum, { node }) => sum + node.nodeSize, 0);
  const { tr, doc } = editor.state;
  const nodes = order.map(({ node }) => node);
  return commitBlocks(editor, tr.replaceWith(0, doc.content.size, nodes), start);
}

export function topLevelBlocks(doc: Node): TopLevelBlock[] {
  const blocks: TopLevelBlock[] = [];
  doc.forEach((node, from, index) => {
    const to = from + node.nodeSize;
    // A first paragraph of three letters has size 5 and gets "0:5:0"; the next one starts at 5
    // with index 1.
    blocks.push({ id: `${from}:${to}:${index}`, from, to, node });
  });
  return blocks;
}
