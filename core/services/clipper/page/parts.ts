import type { HtmlElement } from '../../htmlToMarkdown/dom';

export type Root = Pick<HtmlElement, 'querySelector' | 'querySelectorAll'>;

/** The extractor drops such parts, except for the pictures of formulas. */
export const HIDDEN = `[hidden], [style*="display:none"], [style*="display: none"],
  [aria-hidden="true"]:not([class*="fallback-image"])`;

export function unwrap(box: HtmlElement): void {
  box.replaceWith(...Array.from(box.childNodes));
}

/** How many letters a reader finds there, without those of the parts that `others` selects. */
export function countLetters(part: HtmlElement, others = ''): number {
  const dropped = `script, style, noscript${others && `, ${others}`}`;
  const letters = (text: string | null) => (text ?? '').replace(/\s+/g, '').length;
  return Array.from(part.querySelectorAll(dropped)).reduce(
    (count, { textContent }) => count - letters(textContent),
    letters(part.textContent),
  );
}
