/** Leaves the caret behind what is selected, so that the next letter replaces nothing. */
export function dropSelection(): void {
  const field = document.activeElement;
  if (field instanceof HTMLTextAreaElement) field.setSelectionRange(field.selectionEnd, field.selectionEnd);
  else if (getSelection()?.isCollapsed === false) getSelection()?.collapseToEnd();
}
