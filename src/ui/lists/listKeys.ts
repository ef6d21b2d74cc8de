import type { KeyboardEvent } from 'react';

/** For a list: the arrow keys take the focus from row to row. */
export function moveFocusByArrows(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="listitem"]')];
  const next = rows[rows.findLastIndex((row) => row.contains(document.activeElement)) + step];
  if (!next) return;
  event.preventDefault();
  next.focus();
}

/** For a row: Enter and the space bar click it. */
export function clickByKey(event: KeyboardEvent<HTMLElement>): void {
  if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
  event.preventDefault();
  event.currentTarget.click();
}
