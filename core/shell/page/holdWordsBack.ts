import { isShortcutMatch } from '../../../common/shortcutMatch';
import { hide } from './guards/keys';

/** A page that is busy for longer gets the keyboard too late. */
const LONGEST_HOLD_MS = 500;

/**
 * After a key that opens something in the page, the frame still has the keyboard for a moment. What is typed then is meant for
 * the page, which gets it when the frame loses the keyboard. It names the keys over the same line.
 */
export function holdWordsBack(): void {
  const { port1: page, port2: line } = new MessageChannel();
  let keys: readonly string[] = [];
  let words = '';
  let heldUntil = 0;

  page.onmessage = ({ data }: MessageEvent<readonly string[]>) => {
    keys = data;
  };
  const hear = (event: KeyboardEvent) => {
    if (!event.isTrusted) return;
    if (event.timeStamp < heldUntil) {
      hide(event);
      words = typeKey(words, event);
    } else if (!event.repeat && keys.some((key) => isShortcutMatch(event, key))) {
      words = '';
      heldUntil = event.timeStamp + LONGEST_HOLD_MS;
    }
  };
  const handOver = ({ isTrusted }: FocusEvent) => {
    if (!isTrusted) return;
    page.postMessage(words);
    words = '';
    heldUntil = 0;
  };
  addEventListener('keydown', hear, true);
  addEventListener('blur', handOver);
  parent.postMessage('words', '*', [line]);
}

function typeKey(words: string, { key, ctrlKey, altKey, metaKey }: KeyboardEvent): string {
  if (key === 'Backspace') return words.slice(0, -1);
  if (key === 'Enter') return `${words}\n`;
  const isLetter = [...key].length === 1 && ctrlKey === altKey && !metaKey; // AltGr counts as both.
  return isLetter ? words + key : words;
}
