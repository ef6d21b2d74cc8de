interface Part {
  readonly textContent: string | null;
  querySelectorAll(selector: string): ArrayLike<{ readonly textContent: string | null }>;
}

/** What nobody sees of a page, except for the pictures of formulas. */
export const HIDDEN = `[hidden], [style*="display:none"], [style*="display: none"],
  [aria-hidden="true"]:not([class*="fallback-image"])`;

/** How many letters a reader finds there, without those of the parts that `others` selects. */
export function countLetters(part: Part, others = ''): number {
  const dropped = `script, style, noscript${others && `, ${others}`}`;
  const letters = (text: string | null) => (text ?? '').replace(/\s+/g, '').length;
  return Array.from(part.querySelectorAll(dropped)).reduce(
    (count, { textContent }) => count - letters(textContent),
    letters(part.textContent),
  );
}
