import { pause } from '../../utils/time/pause';
import { type EarlyWords, ENTER, takeHomeless } from './EarlyWords';

const FIELD = '[role="dialog"] :read-write';
/** Then the keyboard goes back to the page. */
const LONGEST_WAIT_MS = 10_000;

/** Types the words where the panel wants them. Answers false when the user has called it off before. */
export async function typeInPanel(words: EarlyWords): Promise<boolean> {
  const field = await Promise.race([waitForField(), words.left, pause(LONGEST_WAIT_MS)]);
  if (field) typeInto(field, await words.take());
  else words.giveUp();
  return Boolean(field);
}

/** For a panel that stands already. */
export async function typeHomeless(): Promise<void> {
  const typed = takeHomeless();
  if (typed !== '') typeInto(await waitForField(), typed);
}

/** Settles when the panel is drawn to the end and answers keys. */
function waitForField(): Promise<Element> {
  return new Promise((resolve) => {
    const look = () => {
      const field = document.activeElement;
      if (!field?.matches(FIELD) || field.matches('[data-early-words]')) return;
      document.removeEventListener('focusin', look);
      resolve(field);
    };
    document.addEventListener('focusin', look);
    look();
  });
}

function typeInto(field: Element, keys: string): void {
  for (const [index, text] of keys.split(ENTER).entries()) {
    if (index > 0) {
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
    }
    if (text !== '') document.execCommand('insertText', false, text);
  }
}
