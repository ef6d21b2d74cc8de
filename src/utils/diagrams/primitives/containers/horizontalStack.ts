/*
 * Puts children side by side, starting from their natural widths. If an inner width is known, a
 * row that is too wide is squeezed and spare width can be handed to the block-like children. The
 * total width and the row height are read after these steps, because each of them measures
 * children anew. Placing then deals only with what the frame has left over.
 */
import {
  alignWithin,
  MIN_CONTENT_WIDTH,
  measureAll,
  readSpacing,
  stretchRowHeight,
  tallest,
} from '../../layout/containerRules';
import { measureCanvasNode, placeCanvasNode } from '../../layout/dispatch';
import { lineUp, spanWithGaps } from '../../lists';
import type { CanvasNode, Primitive } from '../../tree/types';

/** Those that take up spare width. */
const STRETCH_BLOCK_PRIMITIVES = new Set(['card', 'group', 'stack.v', 'list', 'table', 'callout', 'grid']);

export const horizontalStack: Primitive = ({ props, children }, offered) => {
  const { padding, gap, inner } = readSpacing(props, offered);
  const justify = props.text('justify');
  const align = props.text('align');
  measureAll(children, null);
  if (inner !== null && rowWidth(children, gap) > inner) squeeze(children, inner, gap);
  // The row width is taken again here, as squeezing may have changed it.
  if (inner !== null && justify === 'stretch') stretchBlocks(children, inner - rowWidth(children, gap));
  const total = rowWidth(children, gap);
  const rowHeight = tallest(children);

  return {
    w: total + 2 * padding,
    h: rowHeight + 2 * padding,
    place: ({ x, y, width }) => {
      const free = Math.max(0, width - 2 * padding - total);
      // With 60 free and three children, each of the two gaps grows by 30. A single child has no
      // gap to widen, and the check avoids dividing by zero.
      const spread = justify === 'between' && children.length > 1 ? free / (children.length - 1) : 0;
      const start = x + padding + alignWithin(free, justify);
      // An unset or unknown `align` centres the children vertically.
      const vertical = ['start', 'stretch', 'end'].includes(align) ? align : 'center';
      return lineUp(children, ({ _w }) => _w, start, gap + spread).flatMap(([child, left]) => {
        if (align === 'stretch') stretchRowHeight(child, rowHeight);
        return placeCanvasNode(child, left, y + padding + alignWithin(rowHeight - child._h, vertical));
      });
    },
  };
};

/**
 * Gives the children equal shares: 320 inside, three children and a gap of 10 make 100 each. The
 * minimum width can still leave the row too wide.
 */
function squeeze(children: readonly CanvasNode[], inner: number, gap: number): void {
  const share = Math.floor((inner - (children.length - 1) * gap) / children.length);
  measureAll(children, Math.max(MIN_CONTENT_WIDTH, share));
}

/** Blocks come out equally wide where none has to shrink for that; else they keep their proportions. */
function stretchBlocks(children: readonly CanvasNode[], spare: number): void {
  if (spare <= 1) return;
  // A block with a `w` of its own keeps it and takes no part in the sharing.
  const blocks = children.filter(({ type, props }) => STRETCH_BLOCK_PRIMITIVES.has(type) && !props.has('w'));
  const taken = rowWidth(blocks, 0);
  const room = taken + spare;
  const even = room / blocks.length;
  // Blocks of 100 and 200 with 100 to spare both become 200. Blocks of 100 and 300 have an even
  // share of 250, which would shrink the second, so they grow in proportion to 125 and 375.
  const areEven = blocks.every(({ _w }) => _w <= even);

  let left = Math.floor(room);
  for (const block of blocks) {
    const share = Math.floor(areEven ? even : block._w + (spare * block._w) / taken);
    // The last block takes what is left, so that rounding down the shares loses no width: a room
    // of 100 for three even blocks gives 33, 33 and 34.
    measureCanvasNode(block, block === blocks.at(-1) ? left : share);
    left -= share;
  }
}

function rowWidth(children: readonly CanvasNode[], gap: number): number {
  return spanWithGaps(
    children.map(({ _w }) => _w),
    gap,
  );
}
