import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { FIELDS, holdsArticle, isTest } from './forms';
import {
  COMMENTS,
  COPYRIGHT,
  FOOT,
  MENUS,
  OF_READERS,
  OTHERS,
  SERVICES,
  SHARES,
  TO_NEIGHBOURS,
  TO_OTHERS,
  TOOLS,
  TURNS,
} from './namesOfSurroundings';
import { type Block, countText, hasSentence, isMostlyLinks, lettersOf } from './outline';

const FEW_LETTERS = 200;
/** A line that only has something to press. */
const SHORT = 60;
const FEW_WORDS = 12;
const LEAST_TEXT = 100;
const LONGEST_CONTENTS = 3000;
const LETTERS_OF_PICTURE = 20;
const [MOST, HALF, SMALL] = [0.8, 0.5, 0.25];

const ROLES = /^(?:navigation|banner|contentinfo|search|menu|menubar|toolbar|dialog|alertdialog)$/;
const BOX = /^(?:DIV|SECTION|ARTICLE|ASIDE|HEADER|FOOTER|UL|OL|DL|LI|TABLE|FORM|P|SPAN|FIGURE)$|-/;
const HEADING = /^H[1-6]$/;
/** A heading goes with the list that it names. */
const LABEL = /^H[2-6]$/;
const WORDS = /^(?:P|PRE|BLOCKQUOTE)$/;
const LIST = /^(?:UL|OL|DL)$/;
/** That of a site leads to its first page. */
export const TITLE = 'h1:not(:has(a))';
const NOTES = '[class*="footnote" i], [role="doc-endnotes"]';
const OTHER_ARTICLES = ':is(h2, h3, h4, h5, h6) a[href]:not([href^="#"])';
const SPEAKERS = ':is([class*="comment" i], [class*="reply" i], [class*="avatar" i]):not(pre *)';

/** What the rest of the page says about a part. */
interface Place {
  /** Whether any sentence stands above it. */
  readonly isBelowWords: boolean;
  readonly isBelowText: boolean;
  /** Whether there is no text below it. */
  readonly isFoot: boolean;
  readonly isSmall: boolean;
}

/** The parts of a page that are surely none of its text. Nothing goes that is all the page has. */
export function findSurroundings(page: Block): ReadonlySet<HtmlElement> {
  const found = new Set<HtmlElement>();
  const length = measure(page);
  // Where links are most of a page, their lists can be what it is for.
  let isBelowWords = isMostlyLinks(page);
  let above = 0;
  let leftOut = 0;

  function visit(block: Block): void {
    const own = measure(block);
    const isBelowText = above >= LEAST_TEXT;
    const place = {
      isBelowWords,
      isBelowText,
      isFoot: isBelowText && length - above - leftOut - own < LEAST_TEXT,
      isSmall: own < length * SMALL,
    };
    if (length - own >= LEAST_TEXT && isSurrounding(block, place)) {
      leftOut += own;
      found.add(block.element);
      const label = findBeside(block, -1)?.element;
      if (label && LIST.test(block.element.nodeName) && LABEL.test(label.nodeName)) found.add(label);
      return;
    }
    if (own > 0 && WORDS.test(block.element.nodeName)) isBelowWords = true;
    above += block.parts.reduce((rest, part) => rest - measure(part), own);
    for (const part of block.parts) visit(part);
  }

  for (const part of page.parts) visit(part);
  return found;
}

/** A picture says as much as a line. */
function measure(block: Block): number {
  return countText(block) + block.pictures * LETTERS_OF_PICTURE;
}

function isSurrounding(block: Block, place: Place): boolean {
  const { element, letters, linked } = block;
  const { nodeName } = element;
  if (nodeName === 'NAV' || ROLES.test(element.getAttribute('role') ?? '')) return true;
  if (HEADING.test(nodeName)) return isLabelOfOthers(block);
  if (!BOX.test(nodeName)) return false;
  if ((!place.isBelowWords && isMenu(block)) || isContents(block)) return true;
  if (letters <= SHORT && isTool(block)) return true;
  if (letters <= FEW_LETTERS && place.isFoot && COPYRIGHT.test(element.textContent ?? '')) return true;
  if (place.isBelowText && isOfReaders(block)) return true;
  const isChapter = hasSiblings(block);
  if (linked > letters * (isChapter ? HALF : SMALL) && (isLabelledOthers(block) || isBelowLabel(block)))
    return true;
  if (nodeName === 'FORM' && element.querySelector(FIELDS)) return !holdsArticle(element) && !isTest(element);
  return !isChapter && isNamedSurrounding(block, place);
}

function isNamedSurrounding(block: Block, { isBelowText, isFoot, isSmall }: Place): boolean {
  const { element, letters, linked } = block;
  const names = readNames(element);
  if ((isFoot && FOOT.test(names)) || (isBelowText && element.nodeName === 'FOOTER'))
    return !holdsNotes(element) && !isQuoted(block);
  if (isMostlyLinks(block) && MENUS.test(names)) return !element.querySelector(TITLE);
  const isOffer = SERVICES.test(names) || (OTHERS.test(names) && (linked > 0 || !hasSentence(block)));
  if ((letters <= FEW_LETTERS && isOffer) || (isSmall && SHARES.test(names))) return true;
  if (element.nodeName === 'ASIDE' && (isMostlyLinks(block) || element.querySelector(OTHER_ARTICLES)))
    return true;
  if (!isBelowText || !COMMENTS.test(names)) return false;
  // The `id` of a chapter can repeat its heading.
  return COMMENTS.test(element.getAttribute('class') ?? '') || Boolean(element.querySelector(SPEAKERS));
}

/** Above all sentences, a list of nothing but links leads through the site, or the chapters of a book. */
function isMenu({ element, letters, linked, parts }: Block): boolean {
  return LIST.test(element.nodeName) && parts.length > 2 && linked > letters * MOST;
}

/** What leads to the parts of the page itself: in a note they stand below anyway. A line that names some is text. */
function isContents({ element, letters }: Block): boolean {
  if (/^(?:P|SPAN)$/.test(element.nodeName) || letters > LONGEST_CONTENTS) return false;
  const links = Array.from(element.querySelectorAll('a[href^="#"]'));
  const named = links.reduce((sum, { textContent }) => sum + lettersOf(textContent), 0);
  return links.length > 2 && named > letters * MOST;
}

function isTool({ element, letters, linked }: Block): boolean {
  const text = element.textContent ?? '';
  return (
    (TOOLS.test(text) && (linked > 0 || letters <= FEW_WORDS)) ||
    (TO_NEIGHBOURS.test(text) && (linked > 0 || /没有|none/i.test(text)))
  );
}

/** "Related articles", and then their list. */
function isLabelledOthers({ parts: [first, second] }: Block): boolean {
  return Boolean(first && second && first.letters <= SHORT && isNameOfOthers(first));
}

function isBelowLabel(block: Block): boolean {
  const before = findBeside(block, -1);
  return Boolean(before && before.letters <= SHORT && isNameOfOthers(before));
}

function isLabelOfOthers(heading: Block): boolean {
  const next = findBeside(heading, 1);
  return Boolean(heading.letters <= SHORT && isNameOfOthers(heading) && next && isMostlyLinks(next));
}

function isOfReaders({ parts: [first] }: Block): boolean {
  return Boolean(first && first.letters <= SHORT && OF_READERS.test(first.element.textContent?.trim() ?? ''));
}

function isNameOfOthers({ element }: Block): boolean {
  return TO_OTHERS.test(element.textContent?.trim() ?? '');
}

function findBeside({ around, at }: Block, step: 1 | -1): Block | undefined {
  return around?.parts[at + step];
}

/** The chapters of a manual can be about comments, menus or logging in, and are named after that. */
function hasSiblings(block: Block): boolean {
  return (
    hasHeading(block) && Boolean(block.around?.parts.some((part) => part !== block && isSibling(part, block)))
  );
}

/** Parts of a kind, each with a heading, are one text. */
export function isSibling(one: Block, other: Block): boolean {
  const kind = findKind(one.element);
  return kind !== '' && kind === findKind(other.element) && hasHeading(one) && hasHeading(other);
}

/** What people say to each other has no headings, but is built alike. */
export function isTurn(one: Block, other: Block): boolean {
  const isSaid = ({ element }: Block) => element.nodeName === 'ARTICLE' || TURNS.test(readNames(element));
  return isSaid(one) && findKind(one.element) === findKind(other.element) && !hasHeading(one);
}

/** Of its own: the heading of another article is a link. */
export function hasHeading({ parts: [first] }: Block): boolean {
  if (!first) return false;
  return HEADING.test(first.element.nodeName) ? !isMostlyLinks(first) : hasHeading(first);
}

/** A plain box says nothing of its kind. */
function findKind(box: HtmlElement): string {
  const name = box.getAttribute('class')?.trim().split(/\s+/)[0] ?? '';
  return name || box.nodeName !== 'DIV' ? `${box.nodeName} ${name}` : '';
}

export function holdsNotes(part: HtmlElement): boolean {
  return part.matches(NOTES) || Boolean(part.querySelector(NOTES));
}

function isQuoted({ around }: Block): boolean {
  return around?.element.nodeName === 'BLOCKQUOTE';
}

function readNames(element: HtmlElement): string {
  const names = `${element.getAttribute('class') ?? ''} ${element.getAttribute('id') ?? ''}`;
  return names.replace(/([a-z\d])([A-Z])/g, '$1 $2').replaceAll('_', ' ');
}
