import { letReopen } from '../../utils/dom/rememberFocus';
import { findPart, PARTS } from './componentParts';

const TEXT = 'textarea.excalidraw-wysiwyg';
const CANVAS = 'canvas.interactive';

/** The component ends a text as soon as something else gets the keyboard, which comes back into the same text. */
export function reopenText(container: HTMLElement): () => void {
  let isInPopUp = false;
  const left = ({ target }: FocusEvent) => {
    isInPopUp = target instanceof Element && target.closest(PARTS.popUp) !== null;
    if (!(target instanceof HTMLTextAreaElement && target.matches(TEXT))) return;
    const { value, selectionStart, selectionEnd } = target;
    const { left, top, width, height } = target.getBoundingClientRect();
    letReopen(target, () => {
      const place = { clientX: left + width / 2, clientY: top + height / 2 };
      container.querySelector(CANVAS)?.dispatchEvent(new MouseEvent('dblclick', { bubbles: true, ...place }));
      const field = container.querySelector<HTMLTextAreaElement>(TEXT);
      // The board was moved meanwhile, and another text or none is there.
      if (field?.value !== value) field?.blur();
      else field.setSelectionRange(selectionStart, selectionEnd);
    });
  };
  const entered = ({ target }: FocusEvent) => {
    // Colours and fonts hand it to the board when they close, also while the text that they are for is open.
    if (isInPopUp && target === findPart(container, 'root'))
      container.querySelector<HTMLElement>(TEXT)?.focus();
  };
  // Later the field has gone from the container.
  container.addEventListener('blur', left, true);
  container.addEventListener('focus', entered, true);
  return () => {
    container.removeEventListener('blur', left, true);
    container.removeEventListener('focus', entered, true);
  };
}
