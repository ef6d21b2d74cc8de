import { translate } from '../../i18n/translate';
import { followUser } from '../../store/followUser';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { closePopups } from '../../utils/dom/closePopups';
import { findFocusTrap } from '../../utils/dom/findFocusTrap';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { borrowFocus } from '../../utils/dom/rememberFocus';
import { pause } from '../../utils/time/pause';
import { keepPastes } from './earlyPastes';
import { InputMethodWord } from './InputMethodWord';
import { ENTER, TAB } from './keySigns';
import {
  endWords,
  letKeysAct,
  letKeysAlong,
  pressKeys,
  putInFront,
  readWords,
  withoutKeys,
} from './keysAlong';
import { claimWords, type FormerWords } from './relayWords';

const SIGNS = new Map([
  ['Enter', ENTER],
  ['Tab', TAB],
]);
/** Before it, a note that can't be made keeps the window open. */
const LAST = 4;
/** By then another window would have told that words are on their way. */
const ANSWER_MS = 500;
/** It may be busy. */
const SURE_ANSWER_MS = 3000;

export interface Origin {
  /** What was typed for this place in another window comes first. */
  readonly place?: string;
  /** Another window surely offers some. */
  readonly isOffered?: boolean;
  /** A field in which the user may be typing already. */
  readonly area?: HTMLTextAreaElement;
  /** Those from another window that were asked for before. */
  readonly former?: FormerWords;
}

/** They go to the next place that opens. */
let homeless = '';

/**
 * Whatever opens a place to type in goes through here: until that stands, the words go into a hidden field. `bring` takes them
 * there, and settles once they are in good hands. The window doesn't close before.
 */
export async function catchWords(
  bring: (words: EarlyWords) => Promise<unknown>,
  {
    place,
    isOffered = false,
    area,
    former = place ? claimWords(place, isOffered ? SURE_ANSWER_MS : ANSWER_MS) : undefined,
  }: Origin = {},
): Promise<void> {
  const words = new EarlyWords(former?.words, area);
  const areStored = bring(words);
  const letClose = registerEditorFlush(({ reason }) => {
    if (reason !== 'close' || words.isEmpty()) return undefined;
    words.close();
    return areStored;
  }, LAST);
  try {
    await areStored;
    former?.confirm();
  } finally {
    letClose();
  }
}

/** What the user types between the wish for a place to write and the moment when it stands. */
export class EarlyWords {
  leave = () => {};
  /** Settles when the user has gone on elsewhere in this window, or closes it. */
  readonly left = new Promise<void>((resolve) => {
    this.leave = resolve;
  });
  close = () => {};
  /** Settles when the window is about to close. */
  readonly closing = new Promise<void>((resolve) => {
    this.close = resolve;
  });
  readonly giveFocusBack: () => void;
  private readonly hasGoneOn = followUser();
  private isFormerComing = true;
  private isClosing = false;
  /** Then the user may see it, and it holds plain text. */
  private readonly isInPage: boolean;
  private readonly inputMethod: InputMethodWord;

  constructor(
    private readonly former = Promise.resolve(''),
    private readonly area = document.createElement('textarea'),
  ) {
    this.isInPage = area.isConnected;
    this.inputMethod = new InputMethodWord(area);
    void this.closing.then(() => {
      this.isClosing = true;
      area.blur(); // Nobody finishes the word that an input method has begun.
      this.leave();
    });
    void former.then(() => {
      this.isFormerComing = false;
    });
    closePopups();
    this.prepareArea();
    if (!this.isInPage) {
      keepPastes(area);
      hideArea(area);
      (findFocusTrap() ?? document.body).append(area);
    }
    this.giveFocusBack = borrowFocus(area);
  }

  /** Whether the user is typing them. */
  isAwaited(): boolean {
    return document.activeElement === this.area;
  }

  /** Whether what opens for them may still take the keyboard. */
  isWanted(): boolean {
    return this.isAwaited() || !(isTypingAhead() || this.hasGoneOn());
  }

  isEmpty(): boolean {
    return readWords(this.area) === '' && !this.isFormerComing;
  }

  /** Settles when the input method has none in hand. */
  finishWord(): Promise<void> {
    return this.inputMethod.finish();
  }

  /** Another window opens for them. */
  letKeysAlong(): void {
    letKeysAlong(this.area);
  }

  /** Their place is in this window. */
  letKeysAct(): void {
    void this.former.then(() => letKeysAct(this.area) || this.leave());
  }

  /** All of them, once those from the other window have come and the input method has finished its word. */
  async take(): Promise<string> {
    return (await this.takeKeys()).replaceAll(TAB, '');
  }

  /** For a place with several fields. */
  async takeKeys(): Promise<string> {
    return this.pressKeys(await this.takeAll());
  }

  /** For another window, with the keys that have come along. */
  async takeAll(): Promise<string> {
    const former = await this.former;
    // The page may have been busy, and has yet to hear of the latest keys. Once their place has the keyboard they go there, and
    // would stand before these words.
    if (this.isAwaited()) await pause(0);
    await this.finishWord();
    // The place itself takes the focus first: while nothing has it, an input method drops the keys that it has in hand.
    delete this.area.dataset.earlyWords;
    setTimeout(() => this.area.remove());
    return former + endWords(this.area);
  }

  /** Answers the words before the first key that has come along. */
  pressKeys(words: string): string {
    return this.isClosing ? withoutKeys(words) : pressKeys(words, keepForNext);
  }

  /** Nothing opens for them. */
  giveUp(): void {
    const isAwaited = this.isAwaited();
    this.area.remove();
    if (isAwaited) this.giveFocusBack();
    this.pressKeys(endWords(this.area));
  }

  private prepareArea(): void {
    const { area } = this;
    area.dataset.earlyWords = '';
    area.setAttribute('aria-label', translate('common.startWriting'));
    putInFront(takeHomeless(), area);
    area.addEventListener('keydown', (event) => this.answerKey(event));
    // A moment later: the place for which they wait may be what takes the focus. It stays when the whole window loses it.
    area.addEventListener('blur', () => setTimeout(() => this.isAwaited() || this.leave()));
  }

  private answerKey(event: KeyboardEvent): void {
    const { area } = this;
    if (event.key === 'Tab') event.preventDefault(); // It would lead to some button, and the next keys with it.
    if (isImeComposing(event)) return;
    const sign = event.shiftKey || this.isInPage ? undefined : SIGNS.get(event.key);
    if (sign) {
      event.preventDefault();
      area.setRangeText(sign, area.selectionStart, area.selectionEnd, 'end');
    }
    if (event.key === 'Escape') {
      event.stopPropagation();
      this.giveFocusBack();
    }
  }
}

/** Out of sight, but not `hidden`: that would take no keys. */
export function hideArea({ style }: HTMLElement): void {
  Object.assign(style, { position: 'fixed', top: '0', width: '1px', height: '1px', opacity: '0' });
}

export function keepForNext(words: string): void {
  homeless += words;
}

export function takeHomeless(): string {
  const words = homeless;
  homeless = '';
  return words;
}

/** Whether the user is typing for something that is still to come. */
export function isTypingAhead(): boolean {
  return document.activeElement?.matches('[data-early-words]') === true;
}
