const STYLE = /<w:style\s[^>]*?w:styleId="([^"]*)"[^>]*>.*?<\/w:style>/gs;
const NAME = /(?<=<w:name w:val=")[^"]*/;
const DEEPEST = 6;
/** A paragraph with a level of its own. */
const OUTLINED =
  /(<w:pPr(?:\s[^>]*)?>)(?:<w:pStyle\s[^>]*>)?((?:(?!<\/w:pPr>).)*<w:outlineLvl w:val=")([0-5])"/gs;

/**
 * The library knows a heading by the name of its style. The styles of theses, reports and official letters are called
 * otherwise, and are based on such a one or have a level in the outline.
 */
export function nameHeadings(styles: string): string {
  const texts = new Map(Array.from(styles.matchAll(STYLE), ([text, id = '']) => [id, text]));
  const findLevel = (id: string, seen: readonly string[] = []): number => {
    const text = texts.get(id) ?? '';
    const read = (name: string) => new RegExp(`<w:${name} w:val="([^"]*)"`).exec(text)?.[1];
    const named = /^(?:heading (\d)|title)$/i.exec(read('name') ?? '');
    const level = read('outlineLvl');
    if (named) return Number(named[1] ?? 1);
    if (level !== undefined) return Number(level) + 1;
    const base = read('basedOn');
    return base === undefined || seen.includes(base) ? 0 : findLevel(base, [...seen, base]);
  };
  return styles.replace(STYLE, (style, id: string) => {
    const level = findLevel(id);
    return level > 0 && level <= DEEPEST ? style.replace(NAME, `heading ${level}`) : style;
  });
}

export function styleHeadings(part: string): string {
  return part.replace(OUTLINED, (_whole, start: string, rest: string, level: string) => {
    return `${start}<w:pStyle w:val="Heading${Number(level) + 1}"/>${rest}${level}"`;
  });
}
