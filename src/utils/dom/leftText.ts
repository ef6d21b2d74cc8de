import { findLayer } from './findFocusTrap';

/** The text that has lost the keyboard to a press of the pointer, as on a button that opens a menu. */
let leftText: Element | null = null;
/** Where the user has pressed the pointer or a key last. */
let lastUsed: EventTarget | null = null;

const pressed = ({ target }: PointerEvent) => {
  lastUsed = target;
  const present = document.activeElement;
  if (isText(present)) leftText = present;
  else if (!leftText?.isConnected) leftText = null;
  // What stands beneath a dialog can't get the keyboard while that is open.
  if (leftText && findLayer(leftText) !== findLayer(target as Element)) leftText = null;
};
/** Who goes on with keys, as from row to row in a list, means what has the keyboard then. Escape only ends something. */
const typed = ({ target, key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent) => {
  lastUsed = target;
  if (!ctrlKey && !metaKey && !altKey && !shiftKey && key !== 'Escape') leftText = null;
};
window.addEventListener('pointerdown', pressed, true);
window.addEventListener('keydown', typed, true);

/** In which text the user was writing before this element got the keyboard, or nothing had it. */
export function findLeftText(present: Element | null): Element | null {
  return isText(present) ? present : leftText;
}

/** Whether the user is writing there, and a dialog that has closed hasn't only given it the keyboard back. */
export function isInUse(text: Element): boolean {
  // What happens in a frame is heard there alone.
  return text.matches('iframe') || (lastUsed instanceof Node && text.contains(lastUsed));
}

/** Not gone, nor in a view that is hidden or about to be. */
export function isInSight(text: Element): boolean {
  // The tests' document draws nothing.
  const isShown = text.checkVisibility?.() ?? true;
  return text.isConnected && isShown && !text.closest('[inert]');
}

/** A widget's frame may hold one. */
export function isText(element: Element | null): element is Element {
  return element?.matches('textarea, iframe, :read-write') === true;
}
