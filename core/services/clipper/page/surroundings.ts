import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { FIELDS, holdsArticle, isTest } from './forms';
import {
  ADVERT,
  BYLINE,
  COMMENTS,
  COPYRIGHT,
  META,
  NAMES,
  READERS,
  SPEAKER,
  TO_OTHERS,
  TOOLS,
} from './namesOfSurroundings';
import { type Block, countOwn, countText, hasSentence, isMostlyLinks, isText, lettersOf } from './outline';

const SHORT = 60;
const LONGEST_CONTENTS = 3000;
const [MOST, SMALL] = [0.8, 0.25];
const MUCH_LONGER = 2;
const NEAR = 3;
/** Pieces of a text. All else can hold a whole one among others. */
export const PIECE =
  /^(?:P|PRE|BLOCKQUOTE|UL|OL|DL|LI|DT|DD|FIGURE|DETAILS|TBODY|THEAD|TFOOT|TR|TD|TH|H[1-6])$/;
const ROLES = /^(?:navigation|banner|contentinfo|search|menu|menubar|toolbar|dialog|alertdialog)$/;
const HEADING = /^H[1-6]$/;
const CARDS =
  ':is(h2, h3, h4, h5, h6) a[href]:not([href^="#"]), a[href]:not([href^="#"]) :is(h2, h3, h4, h5, h6)';

/** What is no text wherever it stands: its structure says so. */
export function isStructural(block: Block): boolean {
  const { element } = block;
  const { nodeName } = element;
  if (nodeName === 'NAV' || ROLES.test(element.getAttribute('role') ?? '')) return true;
  if (nodeName === 'FORM' && element.querySelector(FIELDS)) return !holdsArticle(element) && !isTest(element);
  if (nodeName === 'ASIDE' && (leadsAway(block) || isNamedSo(block))) return true;
  return isContents(block) || leadsToOthers(block) || isAdvert(block) || isSpeaker(block);
}

/** In forums it stands beside what they say. */
function isSpeaker(block: Block): boolean {
  return SPEAKER.test(readNames(block.element)) && !hasSentence(block);
}

function isAdvert(block: Block): boolean {
  return block.element.nodeName === 'DIV' && isLabel(block, ADVERT) && !hasSentence(block);
}

/** What leads to the parts of the page itself: in a note they stand below anyway. A line that names some is text. */
function isContents({ element, letters }: Block, fewest = 3): boolean {
  if (/^(?:P|SPAN|H\d)$/.test(element.nodeName) || letters > LONGEST_CONTENTS) return false;
  const links = Array.from(element.querySelectorAll('a[href^="#"]'));
  const named = links.reduce((sum, { textContent }) => sum + lettersOf(textContent), 0);
  return links.length >= fewest && named > letters * MOST;
}

/** "Related articles", and the links below it. */
function leadsToOthers(block: Block): boolean {
  const [before, after] = [-1, 1].map((step) => block.around?.parts[block.at + step]);
  return (
    Boolean(before && isLabel(before, TO_OTHERS) && hasOnlyLinks(block)) ||
    Boolean(after && isLabel(block, TO_OTHERS) && hasOnlyLinks(after))
  );
}

function isLabel({ element, letters }: Block, words: RegExp): boolean {
  return letters <= SHORT && words.test(element.textContent?.trim() ?? '');
}

function hasOnlyLinks({ letters, linked }: Block): boolean {
  return linked > letters * MOST;
}

/** What names and words tell to be no text. As the text can have such, too, this counts only above and below it. */
export function findDoubtful(page: Block): ReadonlySet<Block> {
  const most = countText(page) * SMALL;
  const isArticle = !isTalk(page);
  return findParts(page, (block) => {
    if (isHeading(block) || isChapter(block)) return false;
    if (isArticle && isOfReaders(block)) return true;
    const isLine = block.parts.length === 0;
    if (isLabel(block, COPYRIGHT) || (isLabel(block, TOOLS) && block.linked > 0 && !hasSentence(block)))
      return true;
    return countText(block) < most && !(isLine && hasSentence(block)) && isNamedSo(block);
  });
}

/** Such as chapters, or what people say to each other. */
export function isAlike(one: Block, other: Block): boolean {
  const kind = findKind(one);
  return (
    kind !== '' &&
    kind === findKind(other) &&
    [one, other].every((part) => countText(part) > 0 && !isMostlyLinks(part))
  );
}

/** A plain box says nothing of its kind. */
function findKind({ element, parts: [first] }: Block): string {
  const [own = '', inner] = [element, first?.element].map(
    (part) => part?.getAttribute('class')?.trim().split(/\s+/)[0],
  );
  const isPlain = own === '' && !/^(?:ARTICLE|SECTION)$/.test(element.nodeName);
  return isPlain ? '' : `${element.nodeName} ${own} ${first?.element.nodeName} ${inner}`;
}

/** The outermost of them. */
export function findParts(box: Block, test: (block: Block) => boolean): ReadonlySet<Block> {
  const found = new Set<Block>();
  const visit = (block: Block): void => {
    if (test(block)) found.add(block);
    else block.parts.forEach(visit);
  };
  box.parts.forEach(visit);
  return found;
}

/** Those of a manual can be about comments, menus or logging in, and are named after that. */
function isChapter(block: Block): boolean {
  const near = block.around?.parts.slice(Math.max(block.at - NEAR, 0), block.at + NEAR + 1) ?? [];
  return near.some((part) => isAlike(part, block) && !isNamedSo(part) && !isOfReaders(part));
}

function isNamedSo({ element, linked, pictures, parts: [first] }: Block): boolean {
  if (pictures > 0 && linked === 0) return false;
  if (/^(?:HEADER|FOOTER)$/.test(element.nodeName) || NAMES.test(readNames(element))) return true;
  return Boolean(first && isLabel(first, TO_OTHERS));
}

export function leadsAway(block: Block): boolean {
  const { letters, pictures, element } = block;
  if (letters === 0) return false;
  return (
    (pictures === 0 && (isMostlyLinks(block) || isContents(block, 1))) || element.querySelector(CARDS) != null
  );
}

/** Where there is no text that is much longer than what readers say to it, they talk to each other. */
function isTalk(page: Block): boolean {
  const ofReaders = findParts(page, isOfReaders);
  const lines = [...ofReaders].flatMap(listLines);
  const said = lines.reduce((sum, line) => sum + countOwn(line), 0);
  const above = countText(page) - [...ofReaders].reduce((sum, block) => sum + countText(block), 0);
  return above < (said / lines.length) * MUCH_LONGER;
}

function listLines(block: Block): Block[] {
  const within = block.parts.flatMap(listLines);
  return isText(block) ? [block, ...within] : within;
}

function isOfReaders(block: Block): boolean {
  const [first] = block.parts;
  return COMMENTS.test(readNames(block.element)) || Boolean(first && isLabel(first, READERS));
}

export function isByline(block: Block): boolean {
  const isMeant = isLabel(block, BYLINE) || (block.letters <= SHORT && META.test(readNames(block.element)));
  return block.letters > 0 && isMeant && !hasSentence(block);
}

export function isHeading({ element }: Block): boolean {
  return HEADING.test(element.nodeName);
}

function readNames(element: HtmlElement): string {
  const names = `${element.getAttribute('class') ?? ''} ${element.getAttribute('id') ?? ''}`;
  return names.replace(/([a-z\d])([A-Z])/g, '$1 $2').replaceAll('_', ' ');
}
