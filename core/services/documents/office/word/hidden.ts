/** Such text is neither shown nor printed: answers of an exam, or what a page wrote around the fields that were copied from it. */
const HIDING = '<w:vanish(?: w:val="(?:1|true|on)")?\\s*/>';
const HIDDEN_TEXT = new RegExp(
  `(${HIDING}(?:(?!</w:rPr>).)*</w:rPr>)(?:\\s*<w:(?:t(?:\\s[^>]*)?>[^<]*</w:t>|(?:tab|br)(?:\\s[^>]*)?/>))+`,
  'gs',
);
const HIDING_MARK = new RegExp(HIDING);
const STYLE = /<w:style\s[^>]*?w:type="(paragraph|character)"[^>]*>(.*?)<\/w:style>/gs;

/** The library shows it. */
export function withoutHiddenText(part: string): string {
  return part.replace(HIDDEN_TEXT, '$1');
}

/** Whether the end of a paragraph is hidden. Word doesn't count it then among the items of a list. */
export function endsHidden(properties: string): boolean {
  return HIDING_MARK.test(properties);
}

/** Tells the library which paragraphs and texts are hidden by their style. */
export function hideStyles(styles: string): string[] {
  return Array.from(styles.matchAll(STYLE)).flatMap(([, type, style = '']) => {
    const name = /<w:name w:val="([^"'\\]*)"/.exec(style)?.[1];
    const isHiding = name && HIDING_MARK.test(style);
    return isHiding ? [`${type === 'paragraph' ? 'p' : 'r'}[style-name='${name}'] => !`] : [];
  });
}
