import { readFileSync, writeFileSync } from 'node:fs';
import type { Bounds, Point, Size } from '../../../common/types/system/window';
import type { DesktopWindow, Screen } from '../../shell';
import { errorCode } from '../../utils/codedError';

/** Place and size of the main window outside of maximised, and whether it was maximised. */
interface SavedWindowState {
  readonly isMaximized: boolean;
  readonly width: number;
  readonly height: number;
  readonly x?: number;
  readonly y?: number;
}

const FIRST_STATE: SavedWindowState = { isMaximized: false, width: 1400, height: 900 };

/** An unreadable file, or one without a size, counts as none. */
export function readWindowState(file: string): SavedWindowState {
  const saved = readSaved(file);
  if (!saved || !isSize(saved.width) || !isSize(saved.height)) return FIRST_STATE;
  console.log('[Main] 已加载保存的窗口状态:', saved);
  const { width, height, x, y } = saved;
  const position = Number.isFinite(x) && Number.isFinite(y) ? { x, y } : {};
  return { isMaximized: saved.isMaximized === true, width, height, ...position };
}

/** The display where it was may have gone since. Without a position the system places the window. */
export function findPlace(
  { x, y, width, height }: SavedWindowState,
  screen: Pick<Screen, 'bringIntoView'>,
): Size & Partial<Point> {
  const size = { width, height };
  return x === undefined || y === undefined ? size : screen.bringIntoView({ x, y, ...size });
}

/** Whether the window would take all the room that there is, which is what maximising is for. */
export function fillsDisplay(
  { x, y, width, height }: Size & Partial<Point>,
  screen: Pick<Screen, 'getPrimaryDisplay' | 'getDisplayMatching'>,
): boolean {
  if (x === undefined || y === undefined) {
    const { workArea } = screen.getPrimaryDisplay();
    return width >= workArea.width && height >= workArea.height;
  }
  // A larger one spans several displays.
  const { workArea } = screen.getDisplayMatching({ x, y, width, height });
  return width === workArea.width && height === workArea.height;
}

export function saveWindowState(file: string, window: DesktopWindow): void {
  if (window.isDestroyed()) return;
  const isMaximized = window.isMaximized();
  const { x, y, width, height }: Bounds = isMaximized ? window.getNormalBounds() : window.getBounds();
  try {
    writeFileSync(file, JSON.stringify({ isMaximized, width, height, x, y }, null, 2));
  } catch (error) {
    console.error('[Main] 保存窗口状态失败:', error);
  }
}

function readSaved(file: string): Partial<SavedWindowState> | undefined {
  try {
    const saved: unknown = JSON.parse(readFileSync(file, 'utf8'));
    return typeof saved === 'object' && saved !== null ? saved : undefined;
  } catch (error) {
    const isFirstStart = errorCode(error) === 'ENOENT';
    if (!isFirstStart) console.error('[Main] 加载窗口状态失败:', error);
    return undefined;
  }
}

function isSize(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value) && value > 0;
}
