import { isTextField } from './isTextField';
import { refuseDefault } from './refuseDefault';

/** A letter and a space that come so soon after each other belong to one text. */
const LONGEST_PAUSE_MS = 1000;

/**
 * Who types where no text has the keyboard, as right after Escape in a dialog, means no button: the first space would press
 * the one that still has the focus. In menus and lists letters search, and the space chooses.
 */
export function guardTypedSpaces(): void {
  let lastLetter = Number.NEGATIVE_INFINITY;
  const pressed = (event: KeyboardEvent) => {
    const { key, ctrlKey, altKey, metaKey, target, timeStamp } = event;
    const isTyped = key.length === 1 && !ctrlKey && !altKey && !metaKey && !isTextField(target);
    const isWithinText = isTyped && timeStamp - lastLetter < LONGEST_PAUSE_MS;
    if (key === ' ' && isWithinText && isPressable(target)) refuseDefault(event);
    lastLetter = isTyped && (key !== ' ' || isWithinText) ? timeStamp : Number.NEGATIVE_INFINITY;
  };
  addEventListener('keydown', pressed, true);
}

function isPressable(target: EventTarget | null): boolean {
  return (
    target instanceof Element &&
    target.matches('button, summary, input') &&
    !target.closest('[role="menu"], [role="listbox"]')
  );
}
