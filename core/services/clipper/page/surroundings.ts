import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { FIELDS, holdsArticle, isTest } from './forms';
import {
  ADVERT,
  ANSWERS,
  BYLINE,
  COMMENTS,
  COPYRIGHT,
  META,
  NAMES,
  READERS,
  SPEAKER,
  TAGS,
  TO_OTHERS,
  TOOLS,
} from './namesOfSurroundings';
import { type Block, countOwn, countText, hasSentence, isMostlyLinks, isText } from './outline';

const SHORT = 60;
const LONGEST_BYLINE = 45;
const LONGEST_CONTENTS = 3000;
const [MOST, SMALL] = [0.8, 0.25];
const MUCH_LONGER = 4;
const NEAR = 3;
const MOST_OF_OFFER = 200;
/** Such as those that say whose it is. */
const LETTERS_OF_PICTURE = 20;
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
  const names = readNames(element);
  if (nodeName === 'ASIDE' && (leadsAway(block) || NAMES.test(names))) return true;
  if (hasOnlyLinks(block) && TAGS.test(names)) return true;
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
function isContents({ element, letters, placed, parts }: Block): boolean {
  if (PIECE.test(element.nodeName) && !/^[UO]L$/.test(element.nodeName)) return false;
  return parts.length > 1 && letters <= LONGEST_CONTENTS && placed > letters * MOST;
}

/** "Related articles", and the links below it, each perhaps with some words about its article. */
function leadsToOthers(block: Block): boolean {
  const { parts = [] } = block.around ?? {};
  const next = parts[block.at + 1];
  if (isLabel(block, TO_OTHERS)) return Boolean(next && isOffered(next));
  let at = block.at;
  while (at >= 0 && isOffered(parts[at])) at--;
  const label = parts[at];
  return at < block.at && Boolean(label && isLabel(label, TO_OTHERS));
}

function isOffered(block: Block | undefined): boolean {
  if (!block || block.letters === 0) return false;
  if (hasOnlyLinks(block)) return true;
  if (/^[UO]L$/.test(block.element.nodeName)) return block.parts.length > 0 && block.parts.every(isOffered);
  // A title that leads there, and a sentence or two.
  const [title, ...rest] = listEnds(block);
  return Boolean(title && rest.length > 0 && hasOnlyLinks(title)) && countText(block) < MOST_OF_OFFER;
}

function listEnds(block: Block): readonly Block[] {
  return block.parts.length > 0 ? block.parts.flatMap(listEnds) : block.letters > 0 ? [block] : [];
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
    if (isLabel(block, COPYRIGHT) || isTool(block)) return true;
    return countText(block) < most && !(isLine && hasSentence(block)) && isNamedSo(block);
  });
}

function isTool(block: Block): boolean {
  const isMeant = block.element.nodeName !== 'P' && isMostlyLinks(block);
  return (
    (isMeant || (block.linked > 0 && block.letters <= SHORT && !hasSentence(block))) &&
    TOOLS.test(block.element.textContent ?? '')
  );
}

/** Such as chapters, or what people say to each other. */
export function isAlike(one: Block, other: Block): boolean {
  const areTexts = [one, other].every((part) => countText(part) > 0 && !isMostlyLinks(part));
  const [first, second] = [one.parts[0], other.parts[0]].map((part) => part && findKind(part));
  return isOfKind(one, other) && first === second && areTexts;
}

/** A plain box says nothing of its kind. */
export function isOfKind(one: Block, other: Block): boolean {
  const kind = findKind(one);
  return (/ \S/.test(kind) || /^(?:ARTICLE|SECTION) /.test(kind)) && kind === findKind(other);
}

function findKind({ element, parts }: Block): string {
  const [name = ''] = element.getAttribute('class')?.trim().split(/\s+/) ?? [];
  const [only, ...others] = parts;
  return only && others.length === 0 && !name ? findKind(only) : `${element.nodeName} ${name}`;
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
  return near.some(
    (part) => part !== block && isAlike(part, block) && !isNamedSo(part) && !isOfReaders(part),
  );
}

/** Sentences and pictures without links are text, whatever their box is named. */
function isNamedSo(block: Block): boolean {
  const {
    element,
    linked,
    pictures,
    parts: [first],
  } = block;
  if (linked === 0 && (pictures > 0 || hasSentence(block))) return false;
  if (/^(?:HEADER|FOOTER)$/.test(element.nodeName) || NAMES.test(readNames(element))) return true;
  return Boolean(first && isLabel(first, TO_OTHERS));
}

export function leadsAway(block: Block): boolean {
  const { letters, linked, placed, pictures, element } = block;
  const leading = linked + placed - pictures * LETTERS_OF_PICTURE;
  return letters > 0 && (leading > letters / 2 || element.querySelector(CARDS) != null);
}

/** Where what readers say is more than the text above, and hardly shorter each, they talk to each other. */
function isTalk(page: Block): boolean {
  const answers: Block[] = [];
  let above = 0;
  const visit = (block: Block): void => {
    if (isOfReaders(block)) answers.push(...listLines(block));
    else {
      if (answers.length === 0) above += countOwn(block);
      block.parts.forEach(visit);
    }
  };
  visit(page);
  const said = answers.reduce((sum, line) => sum + countOwn(line), 0);
  return above < Math.min(said, (said / answers.length) * MUCH_LONGER);
}

function listLines(block: Block): Block[] {
  const within = block.parts.flatMap(listLines);
  return isText(block) ? [block, ...within] : within;
}

function isOfReaders(block: Block): boolean {
  const [first] = block.parts;
  return COMMENTS.test(readNames(block.element)) || Boolean(first && isLabel(first, READERS));
}

/** "3 answers", and then these: that is what the page is for. */
export function isAnswered({ parts: [first] }: Block): boolean {
  return Boolean(first && isLabel(first, ANSWERS));
}

export function isByline(block: Block): boolean {
  const { element, letters, pictures } = block;
  const isMeant = BYLINE.test(element.textContent?.trim() ?? '') || META.test(readNames(element));
  return (
    letters > 0 &&
    letters <= LONGEST_BYLINE &&
    element.nodeName !== 'TR' &&
    pictures === 0 &&
    isMeant &&
    !hasSentence(block)
  );
}

function isHeading({ element }: Block): boolean {
  return HEADING.test(element.nodeName);
}

function readNames(element: HtmlElement): string {
  const names = `${element.getAttribute('class') ?? ''} ${element.getAttribute('id') ?? ''}`;
  return names.replace(/([a-z\d])([A-Z])/g, '$1 $2').replaceAll('_', ' ');
}
