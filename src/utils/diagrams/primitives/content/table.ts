/*
 * Draws a table whose column widths follow from its contents. Natural widths are found over all
 * rows, scaled together to the final width, and only then are the cells wrapped, since the row
 * heights depend on that. A header is simply the first of the rows, told apart again when drawing.
 * Columns and rows are both turned into positions by the same running sum.
 */
import { clamp } from '../../../clamp';
import { createRectangleElement } from '../../elements/builders';
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { cornerRadius, drawPlate, drawRule } from '../../layout/shapes';
import { drawText, wrapAndMeasure } from '../../layout/texts';
import { largest, lineUp, sum } from '../../lists';
import { asText } from '../../tree/Props';
import type { Drawn, Frame, Primitive } from '../../tree/types';

const { border, semantics, surface, text, textSecondary } = CANVAS_DESIGN_TOKENS;

const CELL = { fontSize: 14, padX: 16, padY: 12, minWidth: 64, minHeight: 44 } as const;

type Row = readonly unknown[];

export const table: Primitive = ({ props }, offered) => {
  const headers = props.list('headers');
  // A row that is not an array becomes a row with one cell.
  const body = props.list('rows').map((row): Row => (Array.isArray(row) ? row : [row]));
  const hasHeader = headers.length > 0;
  const sources = hasHeader ? [headers, ...body] : body;

  const natural = naturalColumns(sources);
  const w = offered ?? props.number('w') ?? sum(natural);
  // This compares the average column: 600 for ten columns is 60 each, below the least width of 64,
  // and is refused.
  if (w / natural.length < CELL.minWidth) throw new Error('表格列数过多、列宽不足，请扩大表格或拆分内容');
  // Widens or narrows all columns by one factor: natural widths of 100 and 300 in a table of 600
  // become 150 and 450.
  const scale = w / sum(natural);
  // Pairs each width with its left edge, counted from the table's own left side: 150 at 0, then
  // 450 at 150.
  const columns = lineUp(
    natural.map((width) => width * scale),
    (width) => width,
    0,
  );
  const rows = sources.map((row) => measureRow(row, columns));
  const radius = cornerRadius(props, 12);

  return {
    w,
    h: sum(rows.map(({ height }) => height)),
    place: (frame) => [
      createRectangleElement({ ...frame, bg: surface, stroke: border, radius }),
      ...lineUp(rows, ({ height }) => height, frame.y).flatMap(([{ cells, height }, y], index) => {
        const isHeader = hasHeader && index === 0;
        const color = isHeader ? text : textSecondary;
        // The header plate is as tall as its row. Separators lie on the top edge of a row, so the
        // first has none.
        return [
          isHeader ? drawPlate({ ...frame, height }, semantics.neutral.bg, radius) : undefined,
          index > 0 ? drawSeparator({ ...frame, y }) : undefined,
          ...cells.map(({ block, left }) =>
            drawText(block, frame.x + left + CELL.padX, y + CELL.padY, { color }),
          ),
        ];
      }),
    ],
  };
};

/**
 * The longest row sets the number of columns. The 1 gives a table without rows a column too, so
 * the width is not divided by zero.
 */
function naturalColumns(rows: readonly Row[]): number[] {
  const count = largest(
    rows.map(({ length }) => length),
    1,
  );
  return Array.from({ length: count }, (_, column) => {
    const widths = rows.map((row) => wrapAndMeasure(asText(row[column]), CELL.fontSize).width);
    // A widest text of 50 needs 82 with its padding and is raised to 100; one of 400 is cut to 320
    // and will wrap.
    return clamp(largest(widths) + 2 * CELL.padX, 100, 320);
  });
}

/**
 * Goes by the columns and not by the row's own cells, so a short row still yields a block for
 * every column.
 */
function measureRow(row: Row, columns: readonly (readonly [width: number, left: number])[]) {
  const cells = columns.map(([width, left], column) => ({
    left,
    block: wrapAndMeasure(asText(row[column]), CELL.fontSize, width - 2 * CELL.padX),
  }));
  const textHeight = largest(cells.map(({ block }) => block.height));
  // The tallest cell decides: a text height of 60 makes a row of 84, while 17 would make 41 and is
  // raised to 44.
  return { cells, height: Math.max(CELL.minHeight, textHeight + 2 * CELL.padY) };
}

function drawSeparator({ x, y, width }: Frame): Drawn {
  return drawRule({ x: x + 12, y }, [width - 24, 0], { stroke: border });
}
