/** Such text is neither shown nor printed: answers of an exam, or what a page wrote around the fields that were copied from it. */
const HIDING = '<w:vanish(?: w:val="(?:1|true|on)")?\\s*/>';
const HIDDEN_TEXT = new RegExp(
  `(${HIDING}(?:(?!</w:rPr>).)*</w:rPr>)\\s*<w:t(?:\\s[^>]*)?>[^<]*</w:t>`,
  'gs',
);
const STYLE = /<w:style\s[^>]*?w:type="(paragraph|character)"[^>]*>(.*?)<\/w:style>/gs;

/** The library shows it. */
export function withoutHiddenText(part: string): string {
  return part.replace(HIDDEN_TEXT, '$1');
}

/** Tells the library which paragraphs and texts are hidden by their style. */
export function hideStyles(styles: string): string[] {
  return Array.from(styles.matchAll(STYLE)).flatMap(([, type, style = '']) => {
    const name = /<w:name w:val="([^"'\\]*)"/.exec(style)?.[1];
    const isHiding = name && new RegExp(HIDING).test(style);
    return isHiding ? [`${type === 'paragraph' ? 'p' : 'r'}[style-name='${name}'] => !`] : [];
  });
}
