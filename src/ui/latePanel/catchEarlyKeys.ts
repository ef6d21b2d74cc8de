import { isImeComposing } from '../../utils/dom/isImeComposing';
import { openHiddenField } from '../../utils/dom/openHiddenField';

/** Stands for the key: pasted text has line breaks of its own. */
const ENTER = '\uE00D';
/** Then the keyboard goes back to the page. What was typed still waits for the panel. */
const LONGEST_MS = 10_000;

/**
 * Keeps what is typed from the page until a field in a dialog has the focus, and types it there. Answers how to end it.
 * `dismiss` is for Escape, which means the panel that is still to come. What was typed before can be handed over, too.
 */
export function catchEarlyKeys(dismiss: () => void, typed = ''): () => void {
  const { area, giveFocusBack } = openHiddenField(typed);
  const returnFocus = () => {
    if (document.activeElement === area) giveFocusBack();
  };
  const timer = setTimeout(returnFocus, LONGEST_MS);
  const end = () => {
    clearTimeout(timer);
    document.removeEventListener('focusin', hearFocus);
    returnFocus();
    area.remove();
  };

  const handOver = () => {
    const place = document.activeElement;
    if (!area.isConnected || place === area || !place?.matches('[role="dialog"] :read-write')) return;
    end();
    typeInto(place, area.value);
  };
  // Afterwards, when the panel is drawn to the end and answers keys.
  const hearFocus = () => queueMicrotask(handOver);
  document.addEventListener('focusin', hearFocus);

  area.addEventListener('keydown', (event) => {
    if (isImeComposing(event)) return;
    if (event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault();
      area.setRangeText(ENTER, area.selectionStart, area.selectionEnd, 'end');
    }
    if (event.key === 'Escape') {
      event.stopPropagation();
      dismiss();
    }
  });
  return end;
}

function typeInto(place: Element, keys: string): void {
  for (const [index, text] of keys.split(ENTER).entries()) {
    if (index > 0) {
      place.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
    }
    if (text !== '') document.execCommand('insertText', false, text);
  }
}
