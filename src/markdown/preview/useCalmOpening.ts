import type { CSSObject } from '@mui/material/styles';
import { type RefObject, useLayoutEffect } from 'react';

/** A stored image is there much sooner, unless it must first be fetched from the sync folder. */
const LONGEST_MS = 1000;
const MATH_FONT = '1em "STIX Two Math"';

const NEW_IMAGE = ':is(img[data-is-new], .media-loading:not([style]))';

/** A text opens at its beginning, and no screen shows more blocks. With all of a long text the browser takes half a minute. */
const IN_SIGHT = ':nth-child(-n + 60)';

/**
 * What stands below an image of unknown size waits for it, and formulas wait for their font: the text would move as soon
 * as it has been seen. `text` selects what holds the blocks.
 */
export function calmOpeningSx(text: string): CSSObject {
  const hidden = { visibility: 'hidden' } as const;
  return {
    [`&[data-is-opening]${text} > :has(${NEW_IMAGE}) ~ ${IN_SIGHT}`]: hidden,
    [`&[data-awaits-font]${text} > ${IN_SIGHT}:has(math)`]: hidden,
    [`&[data-awaits-font]${text} > :has(math) ~ ${IN_SIGHT}`]: hidden,
  };
}

/** Whether the text that opens has yet to move, because an image of unknown size is on its way. */
export function awaitsImages(): boolean {
  return document.querySelector(`[data-is-opening] ${NEW_IMAGE}`) !== null;
}

/** Only while a text opens: later, nothing that has been seen may vanish. */
export function useCalmOpening(around: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = around.current;
    if (!element) return;
    const showFormulas = () => delete element.dataset.awaitsFont;
    const showAll = () => {
      showFormulas();
      delete element.dataset.isOpening;
    };
    element.dataset.isOpening = '';
    if (document.fonts?.check(MATH_FONT) === false) {
      element.dataset.awaitsFont = '';
      document.fonts.load(MATH_FONT).then(showFormulas, showFormulas);
    }
    const timer = setTimeout(showAll, LONGEST_MS);
    return () => clearTimeout(timer);
  }, [around]);
}
