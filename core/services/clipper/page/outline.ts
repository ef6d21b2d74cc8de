import { type HtmlElement, isElement } from '../../htmlToMarkdown/dom';

/** A part of a page that stands in lines of its own, with what was counted in it. */
export interface Block {
  readonly element: HtmlElement;
  readonly around: Block | undefined;
  /** Its place among the parts of the block around it. */
  readonly at: number;
  readonly parts: readonly Block[];
  /** Such as code: it is one thing, however its lines are marked. */
  readonly isWhole: boolean;
  /** How many letters a reader finds there. */
  readonly letters: number;
  /** Those that only lead elsewhere. */
  readonly linked: number;
  /** Those that lead to other parts of the page. */
  readonly placed: number;
  /** Without those that only lead elsewhere. */
  readonly pictures: number;
}

interface Counts {
  letters: number;
  linked: number;
  placed: number;
  pictures: number;
}
interface Growing extends Counts, Omit<Block, keyof Counts | 'parts' | 'at'> {
  at: number;
  readonly parts: Growing[];
}

/** Words and what marks them. All else begins a line. */
const INLINE =
  /^(?:A|ABBR|ACRONYM|B|BDI|BDO|BIG|BUTTON|CITE|CODE|DEL|DFN|EM|FONT|I|IMG|INPUT|INS|KBD|LABEL|MARK|MATH|NOBR|Q|RUBY|RP|RT|S|SAMP|SELECT|SMALL|SPAN|STRIKE|STRONG|SUB|SUP|SVG|TEXTAREA|TIME|TT|U|VAR|WBR)$/i;
/** A click enlarges what stands in such a link. */
const PICTURE = /\.(?:jpe?g|png|gif|webp|avif)(?:[?#].*)?$/i;
const UNSEEN = /^(?:SCRIPT|STYLE|NOSCRIPT|TEMPLATE|LINK|META|BR|HR|COL|COLGROUP)$/;
const WHOLE = /^(?:PRE|MATH|SVG)$/i;
const LEAST_LETTERS = 40;
const SENTENCE = /[。！？]|\p{Ll}{4}[.!?](?:\s|$)/u;
/** Documents that go with an article. The address is often that of a script, and then the words of the link name the file. */
const FILE = /\.(?:docx?|xlsx?|pptx?|pdf|wps|et|ofd|rtf|zip|rar|7z)(?:[?#].*)?$/i;

/**
 * Counts all parts of a page in one walk, but for those that are left out: to ask each for its text would take minutes where there
 * are thousands.
 */
export function outline(root: HtmlElement, leftOut: ReadonlySet<HtmlElement> = new Set()): Block {
  const page = createBlock(root, undefined);
  countParts(root, page, { leads: undefined, leftOut });
  return page;
}

/** How many letters say something themselves. */
export function countText({ letters, linked }: Block): number {
  return letters - linked;
}

/** Without those of the parts within. */
export function countOwn(block: Block): number {
  return block.parts.reduce((rest, part) => rest - countText(part), countText(block));
}

/** Many sites write paragraphs in plain boxes. */
export function isText(block: Block): boolean {
  const own = countOwn(block);
  return own >= LEAST_LETTERS || (own > 0 && (block.isWhole || hasSentence(block)));
}

export function isInside(part: Block, box: Block): boolean {
  return part === box || (part.around !== undefined && isInside(part.around, box));
}

export function isMostlyLinks({ letters, linked }: Block): boolean {
  return linked > letters / 2;
}

/** Labels, names and dates have none, not even "Sept. 3". */
export function hasSentence({ element }: Block): boolean {
  return SENTENCE.test(element.textContent ?? '');
}

export function isInline({ nodeName }: HtmlElement): boolean {
  return INLINE.test(nodeName);
}

export function isSeen(element: HtmlElement, leftOut: ReadonlySet<HtmlElement>): boolean {
  return !UNSEEN.test(element.nodeName) && !leftOut.has(element);
}

function isFile(link: HtmlElement): boolean {
  return FILE.test(link.getAttribute('href') ?? '') || FILE.test(link.textContent?.trim() ?? '');
}

function createBlock(element: HtmlElement, around: Growing | undefined): Growing {
  return {
    element,
    around,
    at: 0,
    parts: [],
    isWhole: WHOLE.test(element.nodeName),
    letters: 0,
    linked: 0,
    placed: 0,
    pictures: 0,
  };
}

/** Where a link leads: to another page, or within this one. */
type Aim = 'away' | 'here' | undefined;

interface Way {
  readonly leads: Aim;
  readonly leftOut: ReadonlySet<HtmlElement>;
}

function countParts(element: HtmlElement, block: Growing, { leads, leftOut }: Way): void {
  const found: Growing[] = [];
  let hasWords = false;
  for (let node = element.childNodes[0] ?? null; node; node = node.nextSibling) {
    if (!isElement(node)) {
      if (node.nodeName !== '#text' || !node.textContent?.trim()) continue;
      hasWords = true;
      addLetters(block, node.textContent, leads);
    } else if (node.nodeName === 'IMG') block.pictures += leads === 'away' ? 0 : 1;
    else if (isSeen(node, leftOut)) {
      // Nothing but the parts within tells whether such an element is one itself.
      const part = createBlock(node, block);
      if (part.isWhole) addLetters(part, node.textContent, leads);
      else countParts(node, part, { leads: leads ?? findAim(node), leftOut });
      found.push(part);
    }
  }
  const isLine = (part: Growing) => part.parts.length > 0 || !isInline(part.element);
  // Beside a heading, what has no words around it is a line, too.
  const areLines = !hasWords && found.some(isLine);
  for (const part of found) {
    if (areLines || isLine(part)) part.at = block.parts.push(part) - 1;
    addCounts(block, part);
  }
}

function addCounts(block: Counts, part: Counts): void {
  block.letters += part.letters;
  block.linked += part.linked;
  block.placed += part.placed;
  block.pictures += part.pictures;
}

export function lettersOf(text: string | null): number {
  return (text ?? '').replace(/\s+/g, '').length;
}

function addLetters(block: Counts, text: string | null, leads: Aim): void {
  const count = lettersOf(text);
  block.letters += count;
  if (leads === 'away') block.linked += count;
  if (leads === 'here') block.placed += count;
}

function findAim(element: HtmlElement): Aim {
  if (element.nodeName === 'BUTTON') return 'away';
  if (element.nodeName !== 'A') return undefined;
  const address = element.getAttribute('href');
  // Without an address it is a button, unless something leads there.
  if (!address) return element.hasAttribute('id') || element.hasAttribute('name') ? undefined : 'away';
  if (isFile(element) || PICTURE.test(address)) return undefined;
  return address.startsWith('#') ? 'here' : 'away';
}
