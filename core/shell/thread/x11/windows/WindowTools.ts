import type { Shape } from 'x11';
import type { Connection } from '../Connection';
import type { Scale } from '../displays/Scale';

/** What all windows share. */
export interface WindowTools {
  readonly connection: Connection;
  readonly scale: Scale;
  readonly shape: Shape;
  readonly edgeCursors: readonly number[];
}
