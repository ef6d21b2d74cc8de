import { isInUse, isText } from '../../utils/dom/leftText';
import { focusCanvas } from './componentParts';

const OPENED_ROW = '[role="listitem"][aria-current="true"]';
const OPEN = '[role="dialog"], [role="menu"]';

/**
 * For a board that has just been opened, and whenever the list's row of it is clicked. Who writes elsewhere, or has something
 * open there, keeps the keys. Answers how to end it.
 */
export function takeKeyboard(container: HTMLElement): () => void {
  const ending = new AbortController();
  const { signal } = ending;
  const take = () => {
    const present = document.activeElement;
    // What is open gives the keyboard back to a text when it closes, such as the title.
    if (present?.closest(OPEN)) window.addEventListener('focusin', later, { once: true, signal });
    else if (!isText(present) || !isInUse(present)) focusCanvas(container);
  };
  const later = () => void setTimeout(() => signal.aborted || take());
  take();
  const hear = ({ detail }: MouseEvent) => {
    // The component lets go of the focus for a moment.
    if (detail > 0) setTimeout(() => document.activeElement?.matches(OPENED_ROW) && focusCanvas(container));
  };
  window.addEventListener('click', hear, { signal });
  return () => ending.abort();
}
