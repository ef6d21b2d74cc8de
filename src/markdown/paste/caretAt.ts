/** The place in the text under the pointer; the caret's when there is none. */
export function caretAt(area: HTMLTextAreaElement, x: number, y: number): number {
  return positionAt(area, x, y) ?? area.selectionStart;
}

/** Nothing where something else, such as a menu, covers the text. */
export function positionAt(
  area: HTMLInputElement | HTMLTextAreaElement,
  x: number,
  y: number,
): number | undefined {
  const position = document.caretPositionFromPoint?.(x, y);
  return position?.offsetNode === area ? position.offset : undefined;
}
