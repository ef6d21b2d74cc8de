const REPLACEMENTS: readonly (readonly [RegExp, string])[] = [
  [/!\[[^\]]*\]\([^)]*\)/g, ' '],
  [/data:[\w.+-]+\/[\w.+-]+;base64,[a-z0-9+/=]+/gi, ' '],
  [/<(script|style)\b[\s\S]*?<\/\1>/gi, ' '],
  [/<[^>]*>/g, ' '],
  [/&nbsp;/g, ' '],
  [/&lt;/g, '<'],
  [/&gt;/g, '>'],
  [/&amp;/g, '&'],
  [/[ \t]+/g, ' '],
  [/\n{3,}/g, '\n\n'],
];

/** A note's words without pictures and markup. For the models to read; no page ever shows it as HTML. */
export function toPlainText(text: string): string {
  return REPLACEMENTS.reduce(
    (rest, [pattern, replacement]) => rest.replace(pattern, replacement),
    text,
  ).trim();
}
