/** Before a popover closes: the focus must not stay in a layer that disappears. */
export function blurFocusedPopover(): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && focused.closest('.MuiPopover-root')) focused.blur();
}
