import type { Connection } from '../Connection';
import { isDragged, type PixelPoint } from '../input/pointer';

const FIRST_BUTTON = 1;
const FROM_PROGRAM = 1;

/** What the window manager does with a held window: 0 to 7 resize it, clockwise from the top left corner. */
export const MOVE = 8;

/**
 * Hands a window that the user holds at `start` to the window manager, which moves or resizes it until the button is
 * up. `letGo` frees the pointer for it.
 */
export async function dragByManager(
  connection: Connection,
  window: number,
  action: number,
  start: PixelPoint,
  letGo: () => void,
): Promise<void> {
  // A mere click would be over before the window manager has the pointer, and the window would stick to that.
  if (!(await isDragged(connection, start))) return;
  letGo();
  connection.tellManager(window, '_NET_WM_MOVERESIZE', [
    start.x,
    start.y,
    action,
    FIRST_BUTTON,
    FROM_PROGRAM,
  ]);
}
