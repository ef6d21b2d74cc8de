/** What the library reads from a Word file: a paragraph, or something in it or around it. */
interface Part {
  readonly styleName?: string | null;
  /** Of a list's item. */
  readonly numbering?: { readonly level: string } | null;
  readonly children?: readonly Part[];
}

/** Word has such styles ready, each a list of its own that begins at the first level. */
const DEEPER = /^list (?:bullet|number) (\d)$/i;

/**
 * Draws lists out to the left whose outer items are no part of a list: headings, and articles such as "第一条". The library
 * would put them into a list of dots.
 */
export function closeGaps(document: Part): Part {
  const levels: number[] = [];
  const children = document.children?.map((part) => {
    if (!part.numbering || /^heading/i.test(part.styleName ?? '')) {
      if (hasContent(part)) levels.length = 0;
      return part;
    }
    const level = Number(DEEPER.exec(part.styleName ?? '')?.[1] ?? 1) - 1 + Number(part.numbering.level);
    levels.splice(levels.filter((outer) => outer < level).length, levels.length, level);
    return { ...part, numbering: { ...part.numbering, level: String(levels.length - 1) } };
  });
  return { ...document, children };
}

function hasContent({ children }: Part): boolean {
  return children?.some(hasContent) ?? true;
}
