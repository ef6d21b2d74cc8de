import { PANE_GAP } from '../../theme/panes';
import { clamp } from '../../utils/clamp';
import { readStored, writeStored } from '../../utils/pageStorage';

/** Pixels. */
export const DEFAULT_WIDTH = 304;
const MIN_WIDTH = 220;
const MAX_WIDTH = 560;

const WIDTH_KEY = 'zezar.secondarySidebar.width';

/** The width that the user chose. */
export function loadWidth(): number {
  const stored = readStored(WIDTH_KEY);
  return typeof stored === 'number' ? toWidth(stored) : DEFAULT_WIDTH;
}

export function saveWidth(width: number): void {
  writeStored(WIDTH_KEY, width);
}

export function toWidth(pixels: number): number {
  return clamp(Math.round(pixels), MIN_WIDTH, MAX_WIDTH);
}

/** How wide the sidebar can be in the room that it shares with the content. That is unknown at first. */
export function availableWidth(room: number | undefined, isOverlay: boolean): number {
  if (room === undefined) return MAX_WIDTH;
  const keptForContent = isOverlay ? 48 : 480;
  return Math.max(room - keptForContent - PANE_GAP, MIN_WIDTH);
}
