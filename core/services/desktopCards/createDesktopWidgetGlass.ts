import { CORNER_RADIUS } from '../../../common/desktopCardLook';
import type { DesktopCardGlass } from '../windows/WidgetWindows';

/** The ground of a card's window on every system: a rounded outline and no glass, which the browser can't have. */
export function createDesktopWidgetGlass(): DesktopCardGlass {
  return {
    options: () => ({ transparent: true, cornerRadius: CORNER_RADIUS }),
    attach: () => {},
  };
}
