import { type CommandLayout, entriesOf, type Gap, ZONES } from './commandLayout';

export interface Point {
  readonly x: number;
  readonly y: number;
}

/** Half of the space between two rows, in px: a pointer there belongs to the nearer one. */
const ROW_REACH = 4;

/** The gap under the pointer, among the zones drawn inside `board`. Behind the last entry of any row lies the end. */
export function findGap(board: Element, layout: CommandLayout, { x, y }: Point): Gap | undefined {
  for (const zone of ZONES) {
    const area = board.querySelector(`[data-zone="${zone}"]`);
    if (!area) continue;
    const { left, right, top, bottom } = area.getBoundingClientRect();
    if (x < left || x > right || y < top || y > bottom) continue;

    const entries = [...area.querySelectorAll<HTMLElement>('[data-index]')];
    if (entries.length === 0) return { zone, index: 0 };
    const next = entries.find((entry) => {
      const box = entry.getBoundingClientRect();
      return y >= box.top - ROW_REACH && y <= box.bottom + ROW_REACH && x < box.left + box.width / 2;
    });
    return { zone, index: next ? Number(next.dataset.index) : entriesOf(layout, zone).length };
  }
  return undefined;
}
