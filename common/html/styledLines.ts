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
/** What text seldom has: signs, calls, names, options, columns, prompts, remarks, keys and indented words. */
const CODE_SIGN =
  /[{}<>=\\`]|;$|\w\((?!s\))|\w_\w|\s--?[a-z]|[^\s:：.)、•*-](?: {3,}|\t)\S|^\s*(?:[$%#]\s|\/[/*]|--|[a-z][\w.-]*:(?:\s|$))|^\s+[^\s\d*•-]/;
/** A line of text begins with a capital letter, or is Chinese. */
const PROSE = /^[^\p{L}]*(?:\p{Lu}(?!\p{Lu})|\p{Script=Han})/u;
/** In a terminal, programs answer in sentences. */
const PROMPT = /^(?:\$ [a-z.]|(?:PS )?[A-Z]:\\[^>]*>)/;
const OWN = /^(?:PRE|TEXTAREA|PICTURE|RUBY|MATH|SVG|SCRIPT|STYLE)$/i;

/** In some parts only a style says that lines end where the text of the page does. Some sites write their code so. */
export function settleStyledLines(root: Root, maker: Maker): void {
  for (const part of findAll(root, '[style*="white-space"]')) {
    if (!keepsLines(part) || part.closest('pre, textarea')) continue;
    if (!isListing(part)) {
      breakLines(part, maker, standsAlone);
      continue;
    }
    const listing = maker.createElement('pre');
    if (part.nodeName === 'CODE') {
      part.before(listing);
      listing.append(part);
    } else {
      moveInto(listing, part);
      part.append(listing);
    }
  }
}

/** Puts a break wherever a line of its text ends. Beside some parts, that is only how the page is written. */
export function breakLines(
  box: HtmlElement,
  maker: Maker,
  endsLine: (part: HtmlNode) => boolean = isBlock,
): void {
  const nodes = nodesOf(box);
  for (const node of nodes)
    if (isElement(node) && !OWN.test(node.nodeName) && !readSpacing(node)) breakLines(node, maker, endsLine);
  const isBroken = (node: HtmlNode, at: number) =>
    node.nodeName === '#text' &&
    node.textContent?.includes('\n') &&
    (node.textContent.trim() ||
      ![nodes[at - 1] ?? box, nodes[at + 1] ?? box].some(endsLine) ||
      [nodes[at - 1], nodes[at + 1]].every((one) => one?.nodeName === 'IMG'));
  if (!nodes.some(isBroken)) return;
  // At the end, the core's parser adds a node at once. Elsewhere it counts those before it.
  for (const [at, node] of nodes.entries()) {
    if (!isBroken(node, at)) {
      box.append(node);
      continue;
    }
    const [first = '', ...lines] = (node.textContent ?? '').split('\n');
    node.textContent = first;
    box.append(node);
    for (const line of lines) box.append(maker.createElement('br'), line);
  }
}

function standsAlone(node: HtmlNode): boolean {
  return isBlock(node) || node.nodeName === 'IMG';
}

export function keepsLines(part: HtmlElement): boolean {
  return /^(?:pre|break-spaces)/.test(readSpacing(part));
}

function readSpacing(part: HtmlElement): string {
  return readStyle(part, 'white-space') || readStyle(part, 'white-space-collapse');
}

/** Letters and notes can stand in such a font, too. Where several boxes stand in one, as in a chat, it says nothing of them. */
function isListing(part: HtmlElement): boolean {
  const isBox = isBlock(part) || readStyle(part, 'display') === 'block';
  if (!isBox || /^H\d$/.test(part.nodeName)) return false;
  const text = part.textContent?.trim() ?? '';
  const named = part.nodeName === 'CODE' ? part : part.querySelector('code');
  const isNamed = named?.textContent?.trim() === text;
  const isCode = isNamed || (CODE_FONT.test(styleOf(part)) && holdsMoreSigns(text.split('\n')));
  // A box that holds all of it is only one more around the code. Around a letter, nobody knows.
  const isSure = isNamed || !PROSE.test(text);
  const isOneOfSeveral = (box: HtmlElement) => isBlock(box) && !(isSure && box.textContent?.trim() === text);
  const isText = () =>
    part.querySelector('a[href], input') !== null || filterAll(part, isOneOfSeveral).length > 0;
  return text.includes('\n') && isCode && !isText();
}

/** A mail quotes another one, or has a sign in front of a name. */
function holdsMoreSigns(lines: readonly string[]): boolean {
  const others = lines.filter((line) => !CODE_SIGN.test(line));
  const signs = lines.length - others.length;
  return PROMPT.test(lines[0] ?? '') || signs >= others.filter((line) => PROSE.test(line)).length;
}
