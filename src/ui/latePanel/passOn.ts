import { pause } from '../../utils/time/pause';
import type { EarlyWords } from './EarlyWords';
import { TAB } from './keySigns';
import { offerWords } from './relayWords';

interface Elsewhere {
  /** By this name the other window asks for them. */
  readonly place: string;
  /** Answers whether it comes. */
  readonly open: () => Promise<boolean>;
  /** For words that it doesn't take. */
  readonly keep: (words: string) => unknown;
}

/** A window that hasn't come by then isn't waited for. */
const LONGEST_WAIT_MS = 10_000;

/** The latest for which another window opens. The core asks for the end of their word before that takes the keyboard. */
let underWay: EarlyWords | undefined;
Object.assign(globalThis, { __finishEarlyWord: () => underWay?.finishWord() });

/** Another window opens for the words. The user types them here until it has the keyboard. */
export async function passOn(words: EarlyWords, { place, open, keep }: Elsewhere): Promise<void> {
  words.letKeysAlong();
  underWay = words;
  const typing = takeOnceAway(words);
  const areStored = offerWords(place, typing, words.closing);
  // A window that is about to close waits for no other one.
  const isComing = await Promise.race([open(), words.closing.then(() => true)]);
  if (!isComing) words.leave();
  if (!isComing || !(await areStored)) await keep(words.pressKeys(await typing));
}

async function takeOnceAway(words: EarlyWords): Promise<string> {
  const away = new Promise((resolve) => addEventListener('blur', resolve, { once: true }));
  if (document.hasFocus()) await Promise.race([words.left, away, pause(LONGEST_WAIT_MS)]);
  const isAwaited = words.isAwaited();
  const text = (await words.takeAll()).replaceAll(TAB, '');
  if (underWay === words) underWay = undefined;
  if (isAwaited && document.hasFocus()) words.giveFocusBack();
  // In a window that is just losing it, a wish for the focus would bring the window back.
  else if (isAwaited) {
    const comeBack = () => document.activeElement === document.body && words.giveFocusBack();
    addEventListener('focus', comeBack, { once: true });
  }
  return text;
}
