import type { Editor } from '@tiptap/core';
import type { PanelPosition } from '../../ui/floatingPanel/panelPosition';
import { clamp } from '../../utils/clamp';

export const PANEL_VIEWPORT_MARGIN = 8;
/** Until the panel is there to be measured. */
export const SELECTION_PANEL_WIDTH = 280;
export const SELECTION_PANEL_HEIGHT = 52;

const GAP = 8;
/** The pointer's own picture lies below its tip. */
const BELOW_POINTER = 16;

/** What the panel stands by, in pixels of the window: its left edge, and its top when there is no room above. */
export interface PanelAnchor {
  readonly left: number;
  readonly top: number;
  readonly below: number;
}

export function placeBy({ left, top, below }: PanelAnchor, panelHeight: number): PanelPosition {
  const above = top - panelHeight - GAP;
  return { x: left, y: above < PANEL_VIEWPORT_MARGIN ? below : above };
}

export function pointerAnchor({ clientX, clientY }: MouseEvent): PanelAnchor {
  return { left: clientX, top: clientY, below: clientY + BELOW_POINTER };
}

export function menuAnchor(menu: Element): PanelAnchor {
  const { left, top, bottom } = menu.getBoundingClientRect();
  return { left, top, below: bottom + GAP };
}

/** Clear of the whole selection. Nothing while the text isn't laid out. */
export function caretAnchor({ view, state }: Editor): PanelAnchor | undefined {
  const inWindow = (y: number) => clamp(y, PANEL_VIEWPORT_MARGIN, window.innerHeight - PANEL_VIEWPORT_MARGIN);
  try {
    const head = view.coordsAtPos(state.selection.head);
    const other = view.coordsAtPos(state.selection.anchor);
    return {
      left: head.left,
      top: inWindow(Math.min(head.top, other.top)),
      below: inWindow(Math.max(head.bottom, other.bottom)) + GAP,
    };
  } catch {
    return undefined; // The panel stays where it is.
  }
}
