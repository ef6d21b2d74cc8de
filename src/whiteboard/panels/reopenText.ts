import { letReopen } from '../../utils/dom/rememberFocus';

const TEXT = 'textarea.excalidraw-wysiwyg';
const CANVAS = 'canvas.interactive';

/** The component ends a text as soon as something else gets the keyboard, which comes back into the same text. */
export function reopenText(container: HTMLElement): () => void {
  const left = ({ target }: FocusEvent) => {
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
  // Later the field has gone from the container.
  container.addEventListener('blur', left, true);
  return () => container.removeEventListener('blur', left, true);
}
