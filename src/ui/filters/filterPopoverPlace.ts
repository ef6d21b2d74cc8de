/*
 * Works out where the filter popover opens by default, from the window's size and the field around
 * its anchor. Without an anchor it goes to the top right corner.
 */
import { clamp } from '../../utils/clamp';

interface PopoverPlace {
  readonly x: number;
  readonly y: number;
  readonly width: number;
}

/** Pixels. */
export const POPOVER = { minWidth: 272, maxWidth: 340, margin: 12, estimatedHeight: 380 } as const;
const GAP = 6;

/** Below the text field that holds the anchor, flush with its right edge, and inside the window. */
export function defaultFilterPopoverPosition(anchor: Element | null): PopoverPlace {
  const { minWidth, maxWidth, margin, estimatedHeight } = POPOVER;
  const field = (anchor?.closest('.MuiTextField-root') ?? anchor)?.getBoundingClientRect();
  if (!field) return { x: window.innerWidth - minWidth - margin, y: margin, width: minWidth };

  const width = Math.round(clamp(field.width, minWidth, maxWidth));
  // The outer maximum wins: in a window too narrow for both margins, the left one is kept.
  const x = Math.max(margin, Math.min(field.right - width, window.innerWidth - width - margin));
  const lowest = window.innerHeight - estimatedHeight - margin;
  const y = field.bottom + GAP;
  // In a window 800 high, lowest is 800 - 380 - 12 = 408, so a y of 450 becomes 408.
  return { x, y: y > lowest ? Math.max(margin, lowest) : y, width };
}
