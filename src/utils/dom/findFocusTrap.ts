const LAYER = '.MuiModal-root';
/** While it is open, an element that takes the focus stands before it. */
const OPEN = '> [tabindex="0"] + [tabindex="-1"]';
const TRAPS = `${LAYER} ${OPEN}`;
const DIALOGS = `${LAYER}:not(.MuiPopover-root) ${OPEN}`;
const POPUPS = `.MuiPopover-root ${OPEN}`;

/** What the focus can't leave at the moment: an open dialog or menu, which takes it back at once. */
export function findFocusTrap(): Element | null {
  const { activeElement, body } = document;
  // While another window has the keyboard, a dialog takes back nothing.
  if (activeElement === body) return findLast(TRAPS);
  return activeElement?.closest(TRAPS) ?? null;
}

/** The open dialog on top. What stands in it must not go when something else opens. */
export const findDialog = () => findLast(DIALOGS);

/** The menu on top, or whatever else goes by itself when the user looks elsewhere. */
export const findPopup = () => findLast(POPUPS);

/** The dialog or menu in which something stands, with all that belongs to it. */
export const findLayer = (element: Element) => element.closest(LAYER);

const findLast = (selector: string) => [...document.querySelectorAll(selector)].at(-1) ?? null;
