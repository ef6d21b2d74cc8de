import { pause } from '../../utils/time/pause';
import { type EarlyWords, takeHomeless } from './EarlyWords';
import { writeWithPastes } from './earlyPastes';
import { ENTER, TAB } from './keySigns';

const FIELD = '[role="dialog"] :read-write';
const FIELDS = ['input', 'textarea', '[contenteditable="true"]'].map((kind) => `${kind}:read-write`).join();
const BEFORE_SIGN = new RegExp(`(?=[${ENTER}${TAB}])`);
/** Then the keyboard goes back to the page. */
const LONGEST_WAIT_MS = 10_000;

/** Types the words where the panel wants them. Answers false when the user has called it off before. */
export async function typeInPanel(words: EarlyWords): Promise<boolean> {
  const field = await Promise.race([waitForField(), words.left, pause(LONGEST_WAIT_MS)]);
  if (field) await typeInto(field, await words.takeKeys());
  else words.giveUp();
  return Boolean(field);
}

/** For a panel that stands already. */
export async function typeHomeless(): Promise<void> {
  const typed = takeHomeless();
  if (typed !== '') await typeInto(await waitForField(), typed);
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

async function typeInto(first: Element, keys: string): Promise<void> {
  let field = first;
  // Each part begins with the sign of a key, but for the first.
  for (const part of keys.split(BEFORE_SIGN)) {
    const sign = part.charAt(0);
    if (sign === TAB) field = focusNextField(field);
    if (sign === ENTER) {
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
    }
    const text = sign === TAB || sign === ENTER ? part.slice(1) : part;
    await writeWithPastes(text, field, (words) => document.execCommand('insertText', false, words));
  }
}

/** Where there is no other field, the words stay together. */
function focusNextField(field: Element): Element {
  const fields: readonly Element[] = [...(field.closest('[role="dialog"]')?.querySelectorAll(FIELDS) ?? [])];
  const next = fields[fields.indexOf(field) + 1];
  if (!(next instanceof HTMLElement)) return field;
  next.focus();
  return next;
}
