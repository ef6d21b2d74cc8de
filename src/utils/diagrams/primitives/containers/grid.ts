/*
 * Lays children out in equal columns, row after row. The column width is settled first, since the
 * children's heights depend on it and the row heights depend on those. Placing reuses the rows and
 * the width found while measuring.
 */
import { clamp } from '../../../clamp';
import {
  MIN_CONTENT_WIDTH,
  measureAll,
  readSpacing,
  stretchRowHeight,
  tallest,
  widest,
} from '../../layout/containerRules';
import { placeCanvasNode } from '../../layout/dispatch';
import { lineUp, spanWithGaps } from '../../lists';
import type { CanvasNode, Primitive } from '../../tree/types';

export const grid: Primitive = ({ props, children }, offered) => {
  const { padding, gap, inner } = readSpacing(props, offered);
  const cols = props.number('cols') ?? 2;
  const gaps = (cols - 1) * gap;
  // With 400 inside, 3 columns and a gap of 10, a column gets floor(380 / 3) = 126.
  // MIN_CONTENT_WIDTH wins if it is larger, and the grid can then come out wider than offered.
  const column =
    inner === null ? naturalColumn(children) : Math.max(MIN_CONTENT_WIDTH, Math.floor((inner - gaps) / cols));
  measureAll(children, column);
  // Five children in two columns make rows of 2, 2 and 1.
  const rows = Array.from({ length: Math.ceil(children.length / cols) }, (_, row) =>
    children.slice(row * cols, (row + 1) * cols),
  );

  return {
    w: cols * column + gaps + 2 * padding,
    h: spanWithGaps(rows.map(tallest), gap) + 2 * padding,
    place: ({ x, y }) =>
      lineUp(rows, tallest, y + padding, gap).flatMap(([row, top]) =>
        row.flatMap((child, index) => {
          if (props.get('align') === 'stretch') stretchRowHeight(child, tallest(row));
          return placeCanvasNode(child, x + padding + index * (column + gap), top, column);
        }),
      ),
  };
};

/**
 * Measures the children without a width limit and keeps the widest within 240 to 320, so 500 gives
 * 320.
 */
function naturalColumn(children: readonly CanvasNode[]): number {
  measureAll(children, null);
  return clamp(widest(children), 240, 320);
}
