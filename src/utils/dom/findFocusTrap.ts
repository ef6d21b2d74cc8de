const TRAPS = '.MuiModal-root:not(.MuiModal-hidden) > [tabindex="-1"]';

/** What the focus can't leave at the moment: an open dialog or menu, which takes it back at once. */
export function findFocusTrap(): Element | null {
  const { activeElement, body } = document;
  // While another window has the keyboard, a dialog takes back nothing.
  if (activeElement === body) return [...document.querySelectorAll(TRAPS)].at(-1) ?? null;
  return activeElement?.closest(TRAPS) ?? null;
}
