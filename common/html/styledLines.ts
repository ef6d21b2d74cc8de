import {
  filterAll,
  findAll,
  type HtmlElement,
  type HtmlNode,
  isBlock,
  isElement,
  type Maker,
  moveInto,
  nodesOf,
  type Root,
  readStyle,
  styleOf,
} from './dom';

const CODE_FONT = /font-family:[^;]*(?:mono(?!type)|courier|consolas|menlo)/i;
const OWN = /^(?:PRE|TEXTAREA|MATH|SVG|SCRIPT|STYLE)$/i;

/** In some parts only a style says that lines end where the text of the page does. Some sites write their code so. */
export function settleStyledLines(root: Root, maker: Maker): void {
  for (const part of findAll(root, '[style*="white-space"]')) {
    if (!keepsLines(part) || part.closest('pre, textarea')) continue;
    if (isListing(part)) {
      const listing = maker.createElement('pre');
      moveInto(listing, part);
      part.append(listing);
    } else {
      breakLines(part, maker);
    }
  }
}

/** Puts a break wherever a line of its text ends. */
export function breakLines(box: HtmlElement, maker: Maker): void {
  const nodes = nodesOf(box);
  for (const node of nodes)
    if (isElement(node) && !OWN.test(node.nodeName) && !readSpacing(node)) breakLines(node, maker);
  const isBroken = (node: HtmlNode, at: number) =>
    node.nodeName === '#text' &&
    node.textContent?.includes('\n') &&
    // Between two blocks, it is only how the page is written.
    (node.textContent.trim() || ![nodes[at - 1], nodes[at + 1]].some((beside) => beside && isBlock(beside)));
  if (!nodes.some(isBroken)) return;
  // At the end, the core's parser adds a node at once. Elsewhere it counts those before it.
  for (const [at, node] of nodes.entries()) {
    if (!isBroken(node, at)) {
      box.append(node);
      continue;
    }
    const [first = '', ...lines] = (node.textContent ?? '').split('\n');
    node.textContent = first;
    box.append(node, ...lines.flatMap((line) => [maker.createElement('br'), line]));
  }
}

function keepsLines(part: HtmlElement): boolean {
  return /^(?:pre|break-spaces)/.test(readSpacing(part));
}

function readSpacing(part: HtmlElement): string {
  return readStyle(part, 'white-space') || readStyle(part, 'white-space-collapse');
}

/** Where several boxes stand in one, such as the messages of a chat, its font says nothing of them. */
function isListing(part: HtmlElement): boolean {
  const isBox = isBlock(part) || readStyle(part, 'display') === 'block';
  const hasLines = part.textContent?.trim().includes('\n');
  const isCode = part.nodeName === 'CODE' || CODE_FONT.test(styleOf(part));
  const isText = () => part.querySelector('a[href]') !== null || filterAll(part, isBlock).length > 0;
  return Boolean(isBox && hasLines && isCode && !isText());
}
