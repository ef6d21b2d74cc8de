import {
  childrenOf,
  findAll,
  type HtmlElement,
  type HtmlNode,
  isBlock,
  isElement,
  type Maker,
  nodesOf,
  type Root,
  readStyle,
  unwrap,
} from './dom';
import { keepsLines } from './styledLines';

/** What stands among the words of a line, unless a style sheet says otherwise. With a hyphen, it is the page's own. */
const INLINE =
  /^(?:A|ABBR|B|BIG|CITE|CODE|DEL|EM|FONT|I|INS|LABEL|MARK|S|SMALL|SPAN|STRIKE|STRONG|TIME|U)$|-/;
const LINE = /^(?:block|flow-root|flex|grid|list-item|table|table-row|-webkit-(?:box|flex))$/;
const HEADINGS = 'h1, h2, h3, h4, h5, h6';
const BOXES = 'address, article, br, center, div, header, hgroup, p, section';
/** Some pages never end a heading, and have their text in it. */
const LONGEST_HEADING = 200;

type Gap = 'line' | 'blank';

/**
 * With the HTML, browsers copy what the style sheet makes of it, and many pages write it beside their words. Here lines end where a
 * reader sees them end, and a blank parts what stands side by side.
 */
export function partLines(root: Root, maker: Maker): void {
  /** By the node that comes after them. */
  const gaps = new Map<HtmlNode, Gap>();
  const addGap = (part: HtmlElement, gap: Gap) => {
    if (!INLINE.test(part.nodeName) || !showsWords(part) || holdsBlock(part)) return;
    for (const side of ['previousSibling', 'nextSibling'] as const) {
      const edge = findEdge(part, side);
      const beside = edge && findSeen(edge, side);
      if (!beside || beside.nodeName === 'BR' || holdsBlock(beside)) continue;
      if (gap === 'blank' && /^\s|\s$/.test(edge[side]?.textContent ?? '')) continue;
      const [before, next] = side === 'nextSibling' ? [edge, beside] : [beside, edge];
      if (gap === 'blank' && isOneNumber(before, next)) continue;
      if (gaps.get(next) !== 'line') gaps.set(next, gap);
    }
  };
  for (const part of findAll(root, '[style*="display"]')) {
    const inner = gapWithin(part);
    if (inner) for (const child of childrenOf(part)) addGap(child, inner);
    const gap = gapAround(part);
    if (gap) addGap(part, gap);
  }
  // To put something between thousands of others takes the core's parser long, and to put it at the end does not.
  for (const box of new Set(Array.from(gaps.keys(), ({ parentNode }) => parentNode))) {
    for (const node of box ? nodesOf(box) : []) {
      const gap = gaps.get(node);
      if (gap) box?.append(gap === 'line' ? maker.createElement('br') : ' ');
      box?.append(node);
    }
  }
}

/** Behind the last word of a bold part or a link, a break ends the line around it. Within the part, it would be taken for an idle one. */
export function takeOutBreaks(root: Root): void {
  /** By the part behind which they go. */
  const breaks = new Map<HtmlNode, (HtmlElement | string)[]>();
  // From the end on, so that of several breaks the last is out before the others are looked at.
  for (const line of findAll(root, 'br:not(pre *)').reverse()) {
    let edge = line;
    let indent = '';
    while (edge.parentElement && INLINE.test(edge.parentElement.nodeName) && isLast(edge)) {
      indent += takeBlanks(edge);
      edge = edge.parentElement;
      // Outside of it, blanks would shrink to one.
      if (keepsLines(edge)) indent = indent.replace(/[ \t]/g, '\u00a0');
    }
    if (edge === line) continue;
    line.remove();
    breaks.set(edge, [line, ...(indent ? [indent] : []), ...(breaks.get(edge) ?? [])]);
  }
  // As above, each node goes to the end in its turn.
  for (const box of new Set(Array.from(breaks.keys(), ({ parentNode }) => parentNode)))
    for (const node of box ? nodesOf(box) : []) box?.append(node, ...(breaks.get(node) ?? []));
}

function isLast({ nextSibling }: HtmlNode): boolean {
  let next = nextSibling;
  while (next && !isElement(next) && !showsWords(next)) next = next.nextSibling;
  return !next;
}

/** What stands behind a break indents the next line. */
function takeBlanks({ nextSibling }: HtmlNode): string {
  let blanks = '';
  for (let next = nextSibling; next; next = next.nextSibling) {
    if (next.nodeName !== '#text') continue;
    blanks += next.textContent ?? '';
    next.textContent = '';
  }
  return blanks;
}

/** Shops write a price in parts: its sign, and its cents in small. */
function isOneNumber(before: HtmlNode, next: HtmlNode): boolean {
  return /\p{Sc}$/u.test(before.textContent ?? '') || /^[.,]\d/.test(next.textContent ?? '');
}

function gapAround(part: HtmlElement): Gap | undefined {
  const around = part.parentElement;
  // These stand beside the line, such as an icon or a large first letter, or where their box has put them.
  if (/left|right/.test(readStyle(part, 'float')) || /absolute|fixed/.test(readStyle(part, 'position')))
    return undefined;
  if (around && /flex|grid/.test(readStyle(around, 'display'))) return undefined;
  const display = readStyle(part, 'display');
  if (LINE.test(display)) return 'line';
  return display === 'table-cell' ? 'blank' : undefined;
}

/** Between the parts of a box that arranges them. A badge and its icon are one word. */
function gapWithin(box: HtmlElement): Gap | undefined {
  const display = readStyle(box, 'display');
  if (display === 'grid') return 'line';
  if (!/^(?:-webkit-)?flex$/.test(display)) return undefined;
  return readStyle(box, 'flex-direction').startsWith('column') ? 'line' : 'blank';
}

/** The largest part around it that begins or ends with it. Nothing where a line does so, too. */
function findEdge(part: HtmlElement, side: 'previousSibling' | 'nextSibling'): HtmlElement | undefined {
  if (findSeen(part, side)) return part;
  const around = part.parentElement;
  return around && INLINE.test(around.nodeName) ? findEdge(around, side) : undefined;
}

function findSeen(part: HtmlNode, side: 'previousSibling' | 'nextSibling'): HtmlNode | null {
  let beside = part[side];
  while (beside && beside.nodeName !== 'BR' && !showsWords(beside)) beside = beside[side];
  return beside;
}

function showsWords(node: HtmlNode): boolean {
  return node.nodeName !== '#comment' && Boolean(node.textContent?.trim());
}

function holdsBlock(node: HtmlNode): boolean {
  return isBlock(node) || (isElement(node) && childrenOf(node).some(holdsBlock));
}

/** A heading is one line in a note. */
export function joinHeadings(root: Root): void {
  for (const heading of findAll(root, HEADINGS)) {
    const boxes = findAll(heading, BOXES);
    if (Math.max(boxes.length, (heading.textContent ?? '').length) > LONGEST_HEADING) continue;
    for (const box of boxes) {
      if (box.nextSibling) box.after(' ');
      if (box.previousSibling && box.nodeName !== 'BR') box.before(' ');
      unwrap(box);
    }
  }
}
