type Edges = Readonly<Record<'left' | 'top' | 'right' | 'bottom', number>>;

export const SUGGESTION_MENU = { width: 320, rowHeight: 36, padding: 6, maxHeight: 360 } as const;
const MARGIN = 8;
const GAP = 4;

/** In a note's smallest window no more than the side of the caret that has more: it would hide what is typed. */
export function suggestionRoom(caret: Edges, { innerHeight }: Pick<Window, 'innerHeight'>): number {
  const { maxHeight } = SUGGESTION_MENU;
  if (innerHeight >= maxHeight + 2 * MARGIN) return maxHeight;
  return Math.max(caret.top, innerHeight - caret.bottom) - GAP - MARGIN;
}

/** Below the caret or else above it, inside the window, and beside what is to stay clear. */
export function placeSuggestions(
  caret: Edges,
  entryCount: number,
  avoid: Edges | null | undefined,
  { innerWidth, innerHeight }: Pick<Window, 'innerWidth' | 'innerHeight'>,
): Pick<Edges, 'left' | 'top'> {
  const { width, rowHeight, padding } = SUGGESTION_MENU;
  // The notice that nothing matches takes a row too.
  const height = Math.min(
    suggestionRoom(caret, { innerHeight }),
    Math.max(1, entryCount) * rowHeight + 2 * padding,
  );
  let top = caret.bottom + GAP;
  if (top + height > innerHeight - MARGIN) {
    const above = caret.top - GAP - height;
    top = above >= MARGIN ? above : Math.max(MARGIN, innerHeight - height - MARGIN);
  }
  const lastLeft = innerWidth - width - MARGIN;
  const left = caret.left > lastLeft ? Math.max(MARGIN, lastLeft) : caret.left;

  const overlaps =
    avoid &&
    left < avoid.right &&
    left + width > avoid.left &&
    top < avoid.bottom &&
    top + height > avoid.top;
  if (!overlaps) return { left, top };
  if (avoid.right + MARGIN <= lastLeft) return { left: avoid.right + MARGIN, top };
  if (avoid.left - MARGIN - width >= MARGIN) return { left: avoid.left - MARGIN - width, top };
  return { left, top: Math.max(MARGIN, avoid.top - MARGIN - height) };
}
