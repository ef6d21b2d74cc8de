/** The place in the text under the pointer; the caret's when there is none. */
export function caretAt(area: HTMLTextAreaElement, x: number, y: number): number {
  const position = document.caretPositionFromPoint?.(x, y);
  return position?.offsetNode === area ? position.offset : area.selectionStart;
}
