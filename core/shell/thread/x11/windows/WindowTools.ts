import type { Shape } from 'x11';
import type { Connection } from '../Connection';
import type { Scale } from '../displays/Scale';
import type { HearingPages } from '../input/HearingPages';

/** What all windows share. */
export interface WindowTools {
  readonly connection: Connection;
  readonly scale: Scale;
  readonly shape: Shape;
  readonly hearingPages: HearingPages;
  readonly edgeCursors: readonly number[];
  /** The window manager can be asked to move a window. */
  readonly movesOnRequest: boolean;
  /** The X server is a guest of another one, which has the last word on the pointer. */
  readonly isUnderWayland: boolean;
}
