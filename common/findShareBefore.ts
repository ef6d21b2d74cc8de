/** How much of the room that the words of a shape leave free lies before them, as they are aligned. */
export function findShareBefore(align: unknown): number {
  if (align === 'left' || align === 'top') return 0;
  return align === 'right' || align === 'bottom' ? 1 : 0.5;
}
