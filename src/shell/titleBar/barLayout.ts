/** Where the groups of the title bar stand, in pixels from its ends. */
export interface BarLayout {
  readonly left: number;
  readonly right: number;
  /** The end at which the page draws the window's buttons, if it does. */
  readonly buttons?: 'left' | 'right';
}

const ROOM_FOR_BUTTONS = { left: 76, right: 140 } as const;
const MARGIN = { left: 6, right: 12 } as const;

/** Where the system draws a frame around the window, its buttons are there already. */
export function getBarLayout(style: 'mac' | 'windows', hasSystemFrame: boolean): BarLayout {
  if (hasSystemFrame) return MARGIN;
  if (style === 'mac') return { ...MARGIN, left: ROOM_FOR_BUTTONS.left, buttons: 'left' };
  return { ...MARGIN, right: ROOM_FOR_BUTTONS.right, buttons: 'right' };
}
