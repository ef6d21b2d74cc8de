import { readFileSync, writeFileSync } from 'node:fs';
import type { Bounds } from '../../../common/types/system/window';
import type { DesktopWindow, Display } from '../../shell';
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

/** So much of the title bar has to be on a screen for the user to get hold of the window. */
const GRIP = { width: 100, height: 20 };

/** Without the place when it lies on a screen that is gone. Where no screen is known, every place counts. */
export function keepReachable(state: SavedWindowState, displays: readonly Display[]): SavedWindowState {
  const { x, y, ...rest } = state;
  if (x === undefined || y === undefined || displays.length === 0) return state;
  const isReachable = displays.some(
    ({ workArea: area }) =>
      x + state.width - GRIP.width >= area.x &&
      x + GRIP.width <= area.x + area.width &&
      y + GRIP.height >= area.y &&
      y + GRIP.height <= area.y + area.height,
  );
  return isReachable ? state : rest;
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
