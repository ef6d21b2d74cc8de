/** In px. Rows are so low that a short card can fill the hole beside a tall one. */
export const GRID = { rowUnit: 4, gap: 16, minColumn: 260 } as const;

const ROWS_UNTIL_MEASURED = 20;

/** The rows that a card takes, with the gap beneath it. */
export function rowSpan(height: number | undefined): number {
  if (height === undefined) return ROWS_UNTIL_MEASURED;
  return Math.max(1, Math.ceil((height + GRID.gap) / GRID.rowUnit));
}
