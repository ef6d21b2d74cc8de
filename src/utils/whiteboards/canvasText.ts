const BODY_SIZE = 16;
const HEADING_SIZES: Readonly<Record<number, number>> = { 1: 32, 2: 28, 3: 24, 4: 20, 5: 18, 6: BODY_SIZE };

/** How large, in pixels, a heading of a note stands on a whiteboard. */
export function headingFontSize(level: number): number {
  return HEADING_SIZES[level] ?? BODY_SIZE;
}

/** An id for a new element of a whiteboard. */
export function generateElementId(): string {
  return `${Date.now()}-${Math.random().toString(36).slice(2, 11)}`;
}
