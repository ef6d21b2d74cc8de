/*
 * Works out the size and the first corner of a floating panel from the inner size of the window,
 * and keeps the size in page storage under the caller's key. Loading and fitting end in the same
 * lower bound, so neither gives less than 340 by 320, even where the window is smaller. Of these
 * two only fitting looks at the window: a loaded size may be too large for it until the caller has
 * it fitted.
 */
import { isRecord } from '../../../common/isRecord';
import type { PanelPosition, Size } from '../../ui/floatingPanel/panelPosition';
import { readStored, writeStored } from '../../utils/pageStorage';

export const COMMAND_CENTER_DEFAULT_WIDTH = 400;
export const COMMAND_CENTER_DEFAULT_HEIGHT = 520;
export const COMMAND_CENTER_MIN_WIDTH = 340;
export const COMMAND_CENTER_MIN_HEIGHT = 320;
/** The least distance to the edges of the window. */
export const COMMAND_CENTER_MARGIN = 12;
export const COMMAND_CENTER_RIGHT_MARGIN = 24;
export const COMMAND_CENTER_BOTTOM_MARGIN = 24;

const DEFAULT_SIZE: Size = { width: COMMAND_CENTER_DEFAULT_WIDTH, height: COMMAND_CENTER_DEFAULT_HEIGHT };

/** The bottom right corner. */
export function defaultCommandCenterPosition({ width, height } = DEFAULT_SIZE): PanelPosition {
  // In a window 400 wide the default size would give x = -24; the margin of 12 wins, so that the
  // top left corner stays in sight.
  return {
    x: Math.max(COMMAND_CENTER_MARGIN, window.innerWidth - width - COMMAND_CENTER_RIGHT_MARGIN),
    y: Math.max(COMMAND_CENTER_MARGIN, window.innerHeight - height - COMMAND_CENTER_BOTTOM_MARGIN),
  };
}

/** As much of the wished size as the window has room for from this corner on. The least size wins. */
export function fitSize({ width, height }: Size, corner: PanelPosition): Size {
  return atLeastSmallest({
    width: Math.min(width, window.innerWidth - corner.x - COMMAND_CENTER_MARGIN),
    height: Math.min(height, window.innerHeight - corner.y - COMMAND_CENTER_MARGIN),
  });
}

/**
 * One bad number discards both. A numeric string such as "500" is bad too, as Number.isFinite
 * converts nothing.
 */
export function loadCommandCenterSize(key: string): Size {
  const stored = readStored(`${key}.size`);
  if (!isRecord(stored) || !Number.isFinite(stored.width) || !Number.isFinite(stored.height))
    return DEFAULT_SIZE;
  return atLeastSmallest({ width: Number(stored.width), height: Number(stored.height) });
}

export function saveCommandCenterSize(key: string, size: Size): void {
  writeStored(`${key}.size`, size);
}

function atLeastSmallest({ width, height }: Size): Size {
  return {
    width: Math.max(COMMAND_CENTER_MIN_WIDTH, width),
    height: Math.max(COMMAND_CENTER_MIN_HEIGHT, height),
  };
}
