import { CODE } from './markCode';

/** What the library reads from a Word file: a paragraph, or something in it or around it. */
interface Part {
  readonly styleName?: string | null;
  /** Of a list's item. */
  readonly numbering?: { readonly level: string } | null;
  readonly children?: readonly Part[];
  readonly value?: string;
}

/** Word has such styles ready, each a list of its own that begins at the first level. */
const DEEPER = /^list (?:bullet|number) (\d)$/i;

/** Begins a further paragraph of a list's item, before its depth. No text may contain it, says Unicode. */
export const FURTHER = '\ufde1';
const STYLE = 'ZezarFurther';
/** The library knows five levels. Code in an item is such a paragraph, too. */
export const FURTHER_STYLES = [1, 2, 3, 4, 5].flatMap((level) => {
  const item = 'ul|ol > li > '.repeat(level);
  return [
    `p.${STYLE}${level}[style-name='${CODE}'] => ${item}pre:separator('\\n')`,
    `p.${STYLE}${level} => ${item}p:fresh`,
  ];
});

/**
 * Draws lists out to the left whose outer items are no part of a list: headings, and articles such as "第一条". The library
 * would put them into a list of dots.
 */
export function closeGaps(document: Part): Part {
  const levels: number[] = [];
  const children = document.children?.map((whole) => {
    const { part, depth } = readFurther(whole);
    const isHeading = /^heading/i.test(part.styleName ?? '');
    if (depth !== undefined && !isHeading) {
      levels.splice(levels.filter((outer) => outer <= depth).length);
      return levels.length > 0 ? { ...part, styleId: STYLE + levels.length } : part;
    }
    if (!part.numbering || isHeading) {
      if (hasContent(part)) levels.length = 0;
      return part;
    }
    const level = Number(DEEPER.exec(part.styleName ?? '')?.[1] ?? 1) - 1 + Number(part.numbering.level);
    levels.splice(levels.filter((outer) => outer < level).length, levels.length, level);
    return { ...part, numbering: { ...part.numbering, level: String(levels.length - 1) } };
  });
  return { ...document, children };
}

function readFurther(part: Part): { readonly part: Part; readonly depth?: number } {
  const [start, ...others] = part.children ?? [];
  const depth = start?.children?.[0]?.value?.split(FURTHER)[1];
  return depth === undefined ? { part } : { part: { ...part, children: others }, depth: Number(depth) };
}

function hasContent({ children }: Part): boolean {
  return children?.some(hasContent) ?? true;
}
