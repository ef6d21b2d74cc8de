import { positionAt } from '../../markdown/paste/caretAt';

/** The position that must stay where it is on the screen: the caret, or the end of the first line that is whole. */
export function findMark(area: HTMLTextAreaElement): number {
  const { top, right, height } = area.getBoundingClientRect();
  if (document.activeElement === area) {
    const depth = measureDepth(area, area.selectionStart) - area.scrollTop;
    if (depth > 0 && depth < height) return area.selectionStart;
  }
  const { paddingRight, lineHeight } = getComputedStyle(area);
  const x = right - Number.parseFloat(paddingRight) - 1;
  // A menu may cover the line.
  return positionAt(area, x, top + Number.parseFloat(lineHeight)) ?? 0;
}

/** How far down the line of a position ends. The text area itself tells it of its whole text alone. */
export function measureDepth(area: HTMLTextAreaElement, position: number): number {
  const twin = document.createElement('textarea');
  twin.className = area.className;
  twin.style.cssText = 'position: absolute; visibility: hidden; height: 0';
  twin.style.fontFamily = area.style.fontFamily;
  twin.style.width = `${area.offsetWidth}px`;
  twin.value = area.value.slice(0, position);
  area.after(twin);
  const depth = twin.scrollHeight;
  twin.remove();
  return depth;
}

/** Scrolls no further than it must. */
export function showCaret(area: HTMLTextAreaElement): void {
  const { lineHeight, scrollPaddingBottom } = getComputedStyle(area);
  const bottom = measureDepth(area, area.selectionEnd);
  const top = bottom - 2 * Number.parseFloat(lineHeight);
  const room = area.clientHeight - (Number.parseFloat(scrollPaddingBottom) || 0);
  if (top < area.scrollTop) area.scrollTop = top;
  else if (bottom > area.scrollTop + room) area.scrollTop = bottom - room;
}
