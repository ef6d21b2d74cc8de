import { isInUse, isText } from '../../utils/dom/leftText';
import { findPart, focusCanvas, PARTS } from './componentParts';

const OPENED_ROW = '[role="listitem"][aria-current="true"]';
const OPEN = '[role="dialog"], [role="menu"]';
/** Until the next picture the browser leaves the focus on a control that was switched off. */
const SWITCHED_OFF_MS = 50;

/**
 * The component hears keys only while it has the focus. A control of its panels keeps that after a press, and takes it along
 * when it goes: with the last shape that was selected, say. Answers how to end it.
 */
export function keepKeyboard(container: HTMLElement): () => void {
  const ending = new AbortController();
  let isHere = false;
  const follow = ({ target }: Event) => {
    isHere = target instanceof Node && container.contains(target);
  };
  const takeBack = () => {
    if (isHere && document.activeElement === document.body) focusCanvas(container);
  };
  const afterPress = ({ detail }: MouseEvent) => {
    // A button that was pressed by a key is where the user goes on. Once the component has opened what it opens, and ended a text.
    if (detail > 0)
      setTimeout(() => isIdleControl(container, document.activeElement) && focusCanvas(container));
  };
  const observer = new MutationObserver(() => {
    takeBack();
    setTimeout(takeBack, SWITCHED_OFF_MS);
  });

  for (const event of ['pointerdown', 'focusin'])
    document.addEventListener(event, follow, { capture: true, signal: ending.signal });
  container.addEventListener('click', afterPress, { signal: ending.signal });
  observer.observe(container, { childList: true, subtree: true, attributeFilter: ['disabled'] });
  return () => {
    ending.abort();
    observer.disconnect();
  };
}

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

/** Neither a text nor something that is open, where keys have a meaning of their own. */
function isIdleControl(container: HTMLElement, element: Element | null): boolean {
  return (
    element !== null &&
    element !== findPart(container, 'root') &&
    container.contains(element) &&
    element.matches('button, [role="button"], input:is([type="radio"], [type="checkbox"], [type="range"])') &&
    !element.closest(`${PARTS.popUp}, ${OPEN}`)
  );
}
