import { clamp } from '../../utils/clamp';

/** Scrolls the menu alone. `scrollIntoView` would move the text too, to where the menu waits until it is placed. */
export function revealRow(row: HTMLElement | null): void {
  const menu = row?.parentElement;
  // One that the pointer has chosen is in sight, and would run away from it.
  if (!row || !menu || row.matches(':hover')) return;
  const { offsetTop, offsetHeight } = row;
  // With a row to spare on either side.
  menu.scrollTop = clamp(
    menu.scrollTop,
    offsetTop + 2 * offsetHeight - menu.clientHeight,
    offsetTop - offsetHeight,
  );
}
