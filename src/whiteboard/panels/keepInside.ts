import type { Point, Size } from '../../utils/diagrams/elements/types';

/** What pops up stays so far from the container's edges. */
export const EDGE = 8;
const BESIDE_PANEL = 12;

export type Box = Point & Size;

/** The place nearest to the wanted one. Of what is too large, the top left corner stays in view. */
export function keepInside(wanted: Point, { width, height }: Size, room: Box): Point {
  return {
    x: Math.max(room.x + EDGE, Math.min(wanted.x, room.x + room.width - EDGE - width)),
    y: Math.max(room.y + EDGE, Math.min(wanted.y, room.y + room.height - EDGE - height)),
  };
}

/** Pushed back from the right edge, a pop-up would cover its panel. So it goes to the other side where it can. */
export function placePopUp(popUp: Box, room: Box, panel: Box | undefined): Point {
  const sticksOut = popUp.x + popUp.width > room.x + room.width - EDGE;
  // The component itself turns it round at the window's edge, but only as far as its button.
  const isTurned = panel !== undefined && popUp.x < panel.x + panel.width / 2;
  const otherSide = panel && panel.x - popUp.width - BESIDE_PANEL;
  const x = (sticksOut || isTurned) && otherSide !== undefined && otherSide >= room.x ? otherSide : popUp.x;
  return keepInside({ x, y: popUp.y }, popUp, room);
}

const shifts = new WeakMap<HTMLElement, Point>();

/**
 * Shifts an element without touching the styles by which the component places it. `choose` gets the box that it would have
 * without any shift, and both count from the window.
 */
export function moveTo(element: HTMLElement, choose: (own: Box) => Point): void {
  const { x, y, width, height } = element.getBoundingClientRect();
  const before = shifts.get(element) ?? { x: 0, y: 0 };
  const own = { x: x - before.x, y: y - before.y, width, height };
  const place = choose(own);
  const shift = { x: Math.round(place.x - own.x), y: Math.round(place.y - own.y) };
  if (shift.x === before.x && shift.y === before.y) return;
  shifts.set(element, shift);
  element.style.translate = `${shift.x}px ${shift.y}px`;
}
