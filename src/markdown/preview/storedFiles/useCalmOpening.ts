import type { CSSObject } from '@mui/material/styles';
import { type RefObject, useLayoutEffect } from 'react';

/** A stored image is there much sooner, unless it must first be fetched from the sync folder. */
const LONGEST_MS = 1000;

/** What stands below an image of unknown size. */
const BELOW_NEW_IMAGE = ':has(img[data-is-new], .media-loading:not([style])) ~ *';

/** It waits for the image: it would move as soon as it has been seen. `text` selects what holds the blocks. */
export function calmOpeningSx(text: string): CSSObject {
  return { [`&[data-is-opening]${text} > ${BELOW_NEW_IMAGE}`]: { visibility: 'hidden' } };
}

/** Only while a text opens: later, nothing that has been seen may vanish. */
export function useCalmOpening(around: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = around.current;
    if (!element) return;
    element.dataset.isOpening = '';
    const timer = setTimeout(() => delete element.dataset.isOpening, LONGEST_MS);
    return () => clearTimeout(timer);
  }, [around]);
}
