/*
 * Draws what lies over the text while blocks are chosen: check buttons, tints and the line for a
 * drop. Everything is placed absolutely from measured positions, inside a layer that supplies the
 * styles. `DropLine` alone takes the drop index, so the memoised marks need no new render when
 * only that index changes.
 */
import { alpha, styled } from '@mui/material/styles';
import { Fragment, memo } from 'react';
import { LAYERS } from '../../theme/layers';
import type { MeasuredBlock } from './topLevelBlocks';
import { type BlockDrag, stayingBlocks } from './useBlockDrag';

/**
 * Pixels. A button starts 34 to the left of its block and is 22 wide, which leaves a gap of 12.
 */
const CHECK = { size: 22, distance: 34 } as const;
/**
 * The least distance from the left edge. A block at 20 would put its button at -14, so the button
 * goes to 6 instead.
 */
const EDGE = 6;
const LINE = { gap: 5, leastWidth: 160, topWithoutBlocks: 8 } as const;

interface BlockMarksProps {
  readonly blocks: readonly MeasuredBlock[];
  readonly selectedIds: readonly string[];
  /**
   * Undefined while nothing is dragged. It only fades tints, so a block that moves without being
   * chosen shows no change.
   */
  readonly movingIds: readonly string[] | undefined;
}

/** A check button beside each block, and a tint on the chosen ones. Bare elements, since there can be thousands. */
export const BlockMarks = memo(function BlockMarks({ blocks, selectedIds, movingIds }: BlockMarksProps) {
  // Sets keep each lookup cheap with thousands of blocks. `new Set(undefined)` is simply empty.
  const [selected, moving] = [new Set(selectedIds), new Set(movingIds)];
  return blocks.map(({ id, top, left, width, height }) => (
    <Fragment key={id}>
      {selected.has(id) && (
        <div
          className="block-tint"
          style={{
            top: top - 4,
            left: left - 6,
            width: width + 12,
            height: height + 8,
            opacity: moving.has(id) ? 0.55 : 1,
          }}
        />
      )}
      <button
        type="button"
        data-block-id={id}
        aria-label={selected.has(id) ? '取消选择块' : '选择块'}
        className={selected.has(id) ? 'is-chosen' : undefined}
        style={{
          top: top + Math.max(0, (height - CHECK.size) / 2),
          left: Math.max(EDGE, left - CHECK.distance),
        }}
      >
        {selected.has(id) && '✓'}
      </button>
    </Fragment>
  ));
});

/** Shows where the dragged blocks would land. */
export function DropLine({ blocks, drag }: Pick<BlockMarksProps, 'blocks'> & { readonly drag: BlockDrag }) {
  const staying = stayingBlocks(blocks, drag.movingIds);
  // The index counts among the staying blocks, not among all of them. At their end there is no
  // `next`, and the line goes below the last one.
  const [next, last] = [staying[drag.dropIndex], staying.at(-1)];
  // A last block at 100 with a height of 40 puts the line at 145. With no staying block it stands
  // at 8.
  const atEnd = last ? last.top + last.height + LINE.gap : LINE.topWithoutBlocks;
  // The dragged blocks are measured too, so the line spans the full width of the text whichever
  // blocks move.
  const left = Math.max(EDGE, Math.min(...blocks.map((block) => block.left)));
  const right = Math.max(...blocks.map((block) => block.left + block.width));
  const width = Math.max(LINE.leastWidth, right - left);
  return <div className="block-drop-line" style={{ top: next ? next.top - LINE.gap : atEnd, left, width }} />;
}

/** Holds the marks and gives them their look. It has no box, so that they are placed against what scrolls. */
export const MarksLayer = styled('div')(({ theme: { palette } }) => ({
  display: 'contents',
  '& > *': { position: 'absolute' },
  '& > div': { pointerEvents: 'none' },
  '& > .block-tint': { borderRadius: 8, backgroundColor: alpha(palette.primary.main, 0.14) },
  '& > .block-drop-line': {
    zIndex: LAYERS.dropLine,
    height: 3,
    borderRadius: 2,
    backgroundColor: palette.primary.main,
  },
  '& > button': {
    width: CHECK.size,
    height: CHECK.size,
    padding: 0,
    border: `1.5px solid ${alpha(palette.text.primary, 0.28)}`,
    borderRadius: '50%',
    fontSize: 12,
    lineHeight: 1,
    color: palette.primary.contrastText,
    backgroundColor: 'transparent',
    cursor: 'grab',
    touchAction: 'none',
    userSelect: 'none',
    '&:hover, &.is-chosen': { borderColor: palette.primary.main },
    '&.is-chosen': { backgroundColor: palette.primary.main },
    '&:active': { cursor: 'grabbing' },
  },
}));
