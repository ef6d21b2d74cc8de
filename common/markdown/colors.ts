const PALETTE = new Map([
  ['red', '#ef4444'],
  ['orange', '#f97316'],
  ['yellow', '#eab308'],
  ['green', '#22c55e'],
  ['blue', '#3b82f6'],
  ['indigo', '#6366f1'],
  ['purple', '#a855f7'],
  ['pink', '#ec4899'],
  ['gray', '#6b7280'],
]);

/** What may stand for a colour in front of a text: a name, `#ef4444` or `rgb(239, 68, 68)`. */
export const TEXT_COLOR = String.raw`#\w+|rgba?\([\w\s.,%/]*\)|[A-Za-z][A-Za-z-]*`;

/** The CSS colour of a coloured text. Words beyond the palette are left to CSS. */
export function resolveTextColor(color: string): string {
  return PALETTE.get(color.toLowerCase()) ?? color;
}

/** Any other word in front of braces may be meant as such, as in "@article{…}" and "@media{…}". */
export function isSurelyColor(color: string): boolean {
  return /^(?:#|rgb)/i.test(color) || PALETTE.has(color.toLowerCase());
}

/** The CSS colour behind a highlighted text: the theme decides on the names that it knows. */
export function resolveHighlightColor(color: string, elsewhere = color): string {
  return color.startsWith('#') ? color : `var(--highlight-${color}, ${elsewhere})`;
}
