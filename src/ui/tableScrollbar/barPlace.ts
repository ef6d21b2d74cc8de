interface TableMeasure {
  readonly left: number;
  readonly top: number;
  readonly bottom: number;
  readonly width: number;
  readonly clientWidth: number;
  readonly scrollWidth: number;
}

export interface BarPlace {
  readonly left: number;
  readonly width: number;
  /** As wide as makes the bar scroll exactly as far as the table. */
  readonly contentWidth: number;
}

/** A table whose top only just shows needs no bar yet. */
const MIN_VISIBLE = 24;

/** Where a table's floating scrollbar goes, or null while its own one is in sight or not needed. */
export function placeBar(table: TableMeasure, window: { width: number; height: number }): BarPlace | null {
  const overflow = table.scrollWidth - table.clientWidth;
  const isOwnBarBelow = table.bottom > window.height && table.top < window.height - MIN_VISIBLE;
  if (overflow <= 1 || !isOwnBarBelow) return null;
  const left = Math.max(0, table.left);
  const width = Math.min(table.width, window.width - left);
  return { left, width, contentWidth: width + overflow };
}
