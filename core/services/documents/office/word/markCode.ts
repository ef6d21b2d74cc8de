import { CHINESE_TEXT, findListings } from '../findListings';

/** What the library reads from a Word file. */
interface Part {
  readonly type?: string;
  readonly font?: string | null;
  readonly styleName?: string | null;
  readonly numbering?: unknown;
  readonly value?: string;
  readonly children?: readonly Part[];
}

export const FIXED_WIDTH = /consol|courier|mono(?!type)|menlo|lucida console|source code|fira code|等宽/i;
const CODE_STYLE = /^(?:source code|plain code|code(?: block)?|代码)$/i;
/** The style of code that was pasted, but also of a whole text file that was opened and saved. */
const FIXED_STYLE = /^(?:html preformatted|preformatted text)$/i;
export const CODE = 'Zezar Code';
/** Instead of an empty paragraph, which the library leaves out. */
const LINE_BREAK = { type: 'break', breakType: 'line' };

/** Several lines of one are a block of code: as paragraphs they would lose the blanks at their beginning. */
export const CODE_STYLES = [`p[style-name='${CODE}'] => pre:separator('\\n')`];

export function markCode(part: Part): Part {
  const paragraphs = listParagraphs(part);
  const isTypewritten = paragraphs.every(isInFont);
  const hasStyle = (one: Part) => hasCodeStyle(one) || (!isTypewritten && hasFixedStyle(one));
  const isFixed = (one: Part) => !hasStyle(one) && (hasFixedStyle(one) || hasFixedWidth(one));
  const listings = findListings(paragraphs, { isTypewritten, isFixed, textOf });
  return markWithin(part, (one) => hasStyle(one) || listings.has(one));
}

function markWithin(part: Part, isMeant: (child: Part) => boolean): Part {
  const children = part.children?.map((child, index, all) => {
    if (isBox(child)) return markWithin(child, isMeant);
    if (!isMeant(child)) return child;
    const [next, ...others] = all.slice(index + 1);
    const isGap =
      next?.type === 'paragraph' &&
      !textOf(next).trim() &&
      isMeant(others.find((one) => textOf(one).trim()) ?? {});
    return {
      ...child,
      styleName: CODE,
      children: [...(child.children ?? []), ...(isGap ? [LINE_BREAK] : [])],
    };
  });
  return { ...part, children };
}

/** A table of a single cell, in which many people frame their code. */
function isBox({ type, children }: Part): boolean {
  return type === 'tableCell' || (/^table/.test(type ?? '') && children?.length === 1);
}

function listParagraphs(part: Part): readonly Part[] {
  return part.type === 'paragraph' ? [part] : (part.children ?? []).flatMap(listParagraphs);
}

function hasCodeStyle({ type, styleName, numbering }: Part): boolean {
  return type === 'paragraph' && !numbering && CODE_STYLE.test(styleName ?? '');
}

function hasFixedStyle({ type, styleName, numbering }: Part): boolean {
  return type === 'paragraph' && !numbering && FIXED_STYLE.test(styleName ?? '');
}

function hasFixedWidth(part: Part): boolean {
  const { type, styleName, numbering, children } = part;
  if (type !== 'paragraph' || numbering || /^heading/i.test(styleName ?? '')) return false;
  const runs = children?.filter((run) => textOf(run).trim()) ?? [];
  return (
    runs.length > 0 &&
    !CHINESE_TEXT.test(textOf(part)) &&
    runs.every((run) => run.type === 'run' && FIXED_WIDTH.test(run.font ?? ''))
  );
}

/** Titles have a font of their own everywhere, and so have many signs. */
function isInFont(part: Part): boolean {
  const { type, styleName, font, children = [] } = part;
  if (type === 'run') return FIXED_WIDTH.test(font ?? '') || !/\p{L}/u.test(textOf(part));
  const name = styleName ?? '';
  return /^(?:heading|title)/i.test(name) || FIXED_STYLE.test(name) || children.every(isInFont);
}

function textOf({ type, value, children }: Part): string {
  return type === 'break' ? '\n' : (value ?? '') + (children?.map(textOf).join('') ?? '');
}
