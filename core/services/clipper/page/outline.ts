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
  /** Those of them that lead to another site. */
  readonly abroad: number;
  /** Those that lead to other parts of the page. */
  readonly placed: number;
  readonly pictures: number;
  /** Those of them that only lead elsewhere. */
  readonly linkedPictures: number;
  /** Documents that go with an article. */
  readonly files: number;
  /** How many parts have words or pictures of their own. */
  readonly lines: number;
}

interface Counts {
  letters: number;
  linked: number;
  abroad: number;
  placed: number;
  pictures: number;
  linkedPictures: number;
  files: number;
}
interface Growing extends Counts, Omit<Block, keyof Counts | 'parts' | 'at' | 'lines'> {
  at: number;
  lines: number;
  readonly parts: Growing[];
}

/** Words and what marks them. All else begins a line. */
const INLINE =
  /^(?:A|ABBR|ACRONYM|B|BDI|BDO|BIG|BUTTON|CITE|CODE|DEL|DFN|EM|FONT|I|IMG|INPUT|INS|KBD|LABEL|MARK|MATH|NOBR|Q|RUBY|RP|RT|S|SAMP|SELECT|SMALL|SPAN|STRIKE|STRONG|SUB|SUP|SVG|TEXTAREA|TIME|TT|U|VAR|WBR)$/i;
/** A click enlarges what stands in such a link. */
const PICTURE = /\.(?:jpe?g|png|gif|webp|avif)(?:[?#].*)?$/i;
const UNSEEN = /^(?:SCRIPT|STYLE|NOSCRIPT|TEMPLATE|LINK|META|BR|HR|COL|COLGROUP)$/;
const WHOLE = /^(?:PRE|MATH|SVG)$/i;
const SENTENCE = /[。！？]|\p{Ll}{4}[.!?](?:\s|$)/u;
/** Documents that go with an article. The address is often that of a script, and then the words of the link name the file. */
const FILE = /\.(?:docx?|xlsx?|pptx?|pdf|wps|et|ofd|rtf|zip|rar|7z)(?:[?#].*)?$/i;

/**
 * Counts all parts of a page in one walk, but for those that are left out: to ask each for its text would take minutes where there
 * are thousands.
 */
export function outline(root: HtmlElement, leftOut: ReadonlySet<HtmlElement> = new Set()): Block {
  const page = createBlock(root, undefined);
  countParts(root, page, { leads: undefined, leftOut, home: findHome(root) });
  return page;
}

/** Most links of a page lead to its own site. */
function findHome(root: HtmlElement): string {
  const counts = new Map<string, number>();
  for (const link of Array.from(root.querySelectorAll('a[href]')))
    counts.set(readSite(link), (counts.get(readSite(link)) ?? 0) + 1);
  return [...counts].reduce((most, other) => (other[1] > most[1] ? other : most), ['', 0])[0];
}

/** Its servers can have names of their own. */
function readSite(link: HtmlElement): string {
  return (
    /^(?:https?:)?\/\/(?:[^/?#]*\.)?([^./?#]+\.[^./?#]+)(?:[/?#]|$)/i.exec(
      link.getAttribute('href') ?? '',
    )?.[1] ?? ''
  );
}

/** How many letters say something themselves. */
function countText({ letters, linked }: Block): number {
  return letters - linked;
}

/** Without those of the parts within. */
export function countOwn(block: Block): number {
  return block.parts.reduce((rest, part) => rest - countText(part), countText(block));
}

export function countOwnLetters({ letters, parts }: Block): number {
  return parts.reduce((rest, part) => rest - part.letters, letters);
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

function isSeen(element: HtmlElement, leftOut: ReadonlySet<HtmlElement>): boolean {
  return !UNSEEN.test(element.nodeName) && !leftOut.has(element);
}

function isFile(link: HtmlElement): boolean {
  return FILE.test(link.getAttribute('href') ?? '') || FILE.test(link.textContent?.trim() ?? '');
}

function createBlock(element: HtmlElement, around: Growing | undefined): Growing {
  const isWhole = WHOLE.test(element.nodeName);
  return {
    element,
    around,
    at: 0,
    parts: [],
    isWhole,
    letters: 0,
    linked: 0,
    abroad: 0,
    placed: 0,
    pictures: 0,
    linkedPictures: 0,
    files: 0,
    lines: isWhole ? 1 : 0,
  };
}

/** Where a link leads: to another page, or within this one. */
type Aim = 'away' | 'abroad' | 'here' | undefined;

interface Way {
  readonly leads: Aim;
  readonly leftOut: ReadonlySet<HtmlElement>;
  readonly home: string;
}

function countParts(element: HtmlElement, block: Growing, { leads, leftOut, home }: Way): void {
  const found: Growing[] = [];
  let hasWords = false;
  for (let node = element.firstChild; node; node = node.nextSibling) {
    if (!isElement(node)) {
      if (node.nodeName !== '#text' || !node.textContent?.trim()) continue;
      hasWords = true;
      addLetters(block, node.textContent, leads);
    } else if (node.nodeName === 'IMG') {
      block.pictures++;
      if (leads === 'away' || leads === 'abroad') block.linkedPictures++;
    } else if (isSeen(node, leftOut)) {
      // Nothing but the parts within tells whether such an element is one itself.
      const part = createBlock(node, block);
      if (node.nodeName === 'A' && isFile(node)) part.files = 1;
      if (part.isWhole) addLetters(part, node.textContent, leads);
      else countParts(node, part, { leads: leads ?? findAim(node, home), leftOut, home });
      found.push(part);
    }
  }
  const isLine = (part: Growing) => part.parts.length > 0 || !isInline(part.element);
  // Beside a heading, what has no words around it is a line, too.
  const areLines = !hasWords && found.some(isLine);
  for (const part of found) {
    if (areLines || isLine(part)) {
      part.at = block.parts.push(part) - 1;
      block.lines += part.lines;
    }
    addCounts(block, part);
  }
  const isOwn = (count: (one: Counts) => number) =>
    block.parts.reduce((rest, part) => rest - count(part), count(block)) > 0;
  if (isOwn(({ letters }) => letters) || isOwn(({ pictures }) => pictures)) block.lines++;
}

function addCounts(block: Counts, part: Counts): void {
  block.letters += part.letters;
  block.linked += part.linked;
  block.abroad += part.abroad;
  block.placed += part.placed;
  block.pictures += part.pictures;
  block.linkedPictures += part.linkedPictures;
  block.files += part.files;
}

function lettersOf(text: string | null): number {
  return (text ?? '').replace(/\s+/g, '').length;
}

function addLetters(block: Counts, text: string | null, leads: Aim): void {
  const count = lettersOf(text);
  block.letters += count;
  if (leads === 'away' || leads === 'abroad') block.linked += count;
  if (leads === 'abroad') block.abroad += count;
  if (leads === 'here') block.placed += count;
}

function findAim(element: HtmlElement, home: string): Aim {
  if (element.nodeName === 'BUTTON') return 'away';
  if (element.nodeName !== 'A') return undefined;
  const address = element.getAttribute('href');
  // Without an address it is a button, unless something leads there.
  if (!address) return element.hasAttribute('id') || element.hasAttribute('name') ? undefined : 'away';
  if (isFile(element) || PICTURE.test(address)) return undefined;
  if (address.startsWith('#')) return 'here';
  return readSite(element) === home ? 'away' : 'abroad';
}
