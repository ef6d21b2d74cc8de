/** Letters in such a font are signs: "m" in Symbol is µ, and "Ø" in Wingdings an arrow before an item. */
const LETTERS =
  /(<w:rFonts\s[^>]*?w:ascii="(Symbol|Wingdings(?: [23])?|Webdings)"[^>]*>(?:(?!<\/w:rPr>).)*<\/w:rPr>\s*<w:t(?:\s[^>]*)?>)([^<]+)/gs;
const LETTER = /&(\w+);|[!-~\xa1-\xff]/g;
export const ENTITIES: ReadonlyMap<string, string> = new Map([
  ['lt', '<'],
  ['gt', '>'],
  ['amp', '&'],
  ['quot', '"'],
  ['apos', "'"],
]);

/** Writes them as the symbols that the library knows. */
export function nameSymbols(part: string): string {
  return part.replace(
    LETTERS,
    (_whole, start: string, font: string, text: string) =>
      start +
      text.replace(LETTER, (letter, entity?: string) => {
        const code = (ENTITIES.get(entity ?? '') ?? letter).charCodeAt(0);
        return `</w:t><w:sym w:font="${font}" w:char="F0${code.toString(16).toUpperCase()}"/><w:t xml:space="preserve">`;
      }),
  );
}
