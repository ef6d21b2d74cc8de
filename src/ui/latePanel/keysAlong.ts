import { PAGE_KEY_EVENT, type PageAction } from '../../../common/pageKeys';

/** Letters that nothing draws, each of which stands for a key among the words. */
const SIGNS: Readonly<Record<PageAction, string>> = {
  'new-note': '\u{e01f0}',
  'quick-input': '\u{e01f1}',
  'new-todo': '\u{e01f2}',
};
const KEY = /[\u{e01f0}-\u{e01f2}]/u;

/** By the field, what was typed there up to the latest key. */
const typed = new WeakMap<Element, string>();

/**
 * For words whose note gets a window of its own. That takes the keyboard at a moment which nobody here knows, also from what the
 * next key would open. So this key goes along with the words, and acts where they arrive.
 */
export function letKeysAlong(area: HTMLTextAreaElement): void {
  if (!typed.has(area)) typed.set(area, '');
}

/** From now on keys act at once. Answers false when some have come along before. */
export function letKeysAct(area: HTMLTextAreaElement): boolean {
  return typed.get(area) ? false : typed.delete(area) || true;
}

export function readWords(area: HTMLTextAreaElement): string {
  return (typed.get(area) ?? '') + area.value;
}

/** Answers all that was typed in the field, with the signs of the keys. */
export function endWords(area: HTMLTextAreaElement): string {
  const words = readWords(area);
  typed.delete(area);
  return words;
}

/** What comes before a key isn't shown any more. */
export function putInFront(words: string, area: HTMLTextAreaElement): void {
  if (words === '') return; // Any change of the field would end the word that an input method makes there.
  const later = typed.get(area);
  if (later) {
    typed.set(area, words + later);
    return;
  }
  const shown = words.split(KEY).at(-1) ?? '';
  if (shown !== words) typed.set(area, words.slice(0, words.length - shown.length));
  const caret = shown.length + area.selectionEnd;
  area.value = shown + area.value;
  area.setSelectionRange(caret, caret);
}

/** Answers the words before the first key. That acts now, and the rest is for what it opens. */
export function pressKeys(words: string, keepForNext: (rest: string) => void): string {
  const [sign] = KEY.exec(words) ?? [];
  if (!sign) return words;
  const [own = ''] = words.split(sign, 1);
  keepForNext(words.slice(own.length + sign.length));
  const [detail] = Object.entries(SIGNS).find((entry) => entry[1] === sign) ?? [];
  dispatchEvent(new CustomEvent(PAGE_KEY_EVENT, { detail, cancelable: true }));
  return own;
}

/** For a window in which nothing opens any more. */
export function withoutKeys(words: string): string {
  return words.split(KEY).join('\n');
}

// Before whoever acts on the keys.
addEventListener(PAGE_KEY_EVENT, takeAlong, true);

function takeAlong(event: Event): void {
  const area = document.activeElement;
  if (!(area instanceof HTMLTextAreaElement) || !typed.has(area)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  typed.set(area, readWords(area) + SIGNS[(event as CustomEvent<PageAction>).detail]);
  area.value = '';
}
