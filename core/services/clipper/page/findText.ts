import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { type Block, countText, hasSentence, isMostlyLinks } from './outline';
import { hasHeading, holdsNotes, isSibling, isTurn, TITLE } from './surroundings';

const CELLS = /^(?:TABLE|TBODY|TR)$/;
const FLOW = /^(?:P|PRE|BLOCKQUOTE|UL|OL|DL|TABLE|FIGURE|DETAILS)$/;
/** Pieces of a text. All else can hold a whole one among others. */
const PIECE = /^(?:P|PRE|BLOCKQUOTE|UL|OL|DL|LI|DT|DD|FIGURE|DETAILS|H[1-6])$/;
const HEADING = /^H[1-6]$/;
/** How much of what the finder took must lie in a part. What it took elsewhere is a line of the page's foot, or the like. */
const MOST = 0.8;
const LEAST_LETTERS = 40;

const ATTACHMENT = /附件|attachment/i;
/** How many letters stand beside each file, as in "附件【】已下载8次", with its name. */
const LETTERS_OF_FILE = 80;

export interface FoundText {
  readonly element: HtmlElement;
  /** What stands above and below the text in the same boxes. */
  readonly around: readonly HtmlElement[];
  /** The heading of the whole page, where other lines stand between it and the text. */
  readonly heading: HtmlElement | undefined;
  /** Those of the text, outside of links. */
  readonly letters: number;
}

/** The smallest part of a page that holds the whole text of which the finder has `taken` so many letters of some blocks. */
export function findText(page: Block, taken: ReadonlyMap<Block, number>): FoundText {
  const weights = weigh(taken);
  let text = findCore(page, weights);
  const around: Block[] = [];
  let beside: Block[] = [];
  let heading: HtmlElement | undefined;
  for (let inner = text; inner.around; inner = inner.around) {
    const { first, last, isSure } = findRange(inner, weights);
    const outside = inner.around.parts.filter(({ at }) => at < first || at > last);
    heading ??= findTitle(outside.filter(({ at }) => at < first));
    // Rows and cells mean something only in their table.
    if (first === last && !CELLS.test(text.element.nodeName)) {
      beside.push(...outside);
      continue;
    }
    // Where the text surely goes on further out, what isn't made of links belonged to it all the way.
    around.push(...(isSure ? beside.filter(isMostlyLinks) : beside), ...outside);
    text = inner.around;
    beside = [];
  }
  return {
    element: text.element,
    around: around.map(({ element }) => element),
    heading,
    letters: around.reduce((rest, part) => rest - countText(part), countText(text)),
  };
}

/** How many letters of what the finder took stand in each part of the page. */
function weigh(taken: ReadonlyMap<Block, number>): ReadonlyMap<Block, number> {
  const weights = new Map<Block, number>();
  for (const [block, letters] of taken) {
    for (let part: Block | undefined = block; part; part = part.around)
      weights.set(part, (weights.get(part) ?? 0) + letters);
  }
  return weights;
}

/** The smallest part that holds most of it. */
function findCore(block: Block, weights: ReadonlyMap<Block, number>): Block {
  const least = (weights.get(block) ?? 0) * MOST;
  const inner = block.parts.find(
    (part) => !PIECE.test(part.element.nodeName) && (weights.get(part) ?? 0) > least,
  );
  const core = inner ? findCore(inner, weights) : block;
  // Several cells are one thing.
  return CELLS.test(core.element.nodeName) ? block : core;
}

/** From where to where the text goes on beside a part of it. */
function findRange(inner: Block, weights: ReadonlyMap<Block, number>) {
  const parts = inner.around?.parts ?? [];
  const others = parts.filter((part) => part !== inner);
  const headings = others.filter(isHeading);
  const found = others.filter(
    (part) => goesOn(part, inner, weights) || (headings.length > 1 && isHeading(part)),
  );
  // Where it surely goes on, all that isn't made of links belongs to it.
  const pieces = found.length > 0 ? others.filter((part) => isOwn(part, inner)) : [];
  let first = pieces.reduce((least, { at }) => Math.min(least, at), inner.at);
  let last = pieces.reduce((most, { at }) => Math.max(most, at), inner.at);
  const title = parts.findIndex(({ element }) => element.matches(TITLE));
  if (title >= 0)
    first = parts.find((part) => part.at > title && part.at < first && isSummary(part))?.at ?? first;
  while (isPiece(parts[first - 1]) || isOpening(parts[first - 1])) first--;
  const end = last;
  while (isPiece(parts[last + 1])) last++;
  // Below the last of them nothing of the text follows.
  while (last > end && isHeading(parts[last])) last--;
  for (const part of others) if (part.at > last && isAttachment(part, inner)) last = part.at;
  return { first, last, isSure: found.length > 0 };
}

function isOwn(part: Block, beside: Block): boolean {
  return (
    part.letters > 0 && part.element.nodeName !== 'ASIDE' && (!isMostlyLinks(part) || isSibling(part, beside))
  );
}

/** Whether a part shows that the text goes on in it. */
function goesOn(part: Block, beside: Block, weights: ReadonlyMap<Block, number>): boolean {
  if (isMostlyLinks(part) || part.element.nodeName === 'ASIDE') return false;
  if (isSibling(part, beside)) return true;
  if (countText(part) < LEAST_LETTERS) return false;
  const isTaken = (weights.get(part) ?? 0) >= LEAST_LETTERS;
  return isTaken || FLOW.test(part.element.nodeName) || isTurn(part, beside);
}

/** Whether a part belongs to the text that it stands next to, however short. */
function isPiece(part: Block | undefined): boolean {
  if (!part || isMostlyLinks(part)) return false;
  const { element } = part;
  // Forums arrange the title in a table, with how many have read it.
  const isOfText = FLOW.test(element.nodeName) && !element.querySelector(TITLE);
  return isHeading(part) || isOfText || holdsNotes(element);
}

/** Deeper in a box it is rather the name of the site. */
function findTitle(parts: readonly Block[]): HtmlElement | undefined {
  const titles = parts.filter(isHeading).flatMap(({ element }) => [element, element.querySelector(TITLE)]);
  return titles.findLast((title) => title?.matches(TITLE)) ?? undefined;
}

/** Between a title and its text, sentences belong to both. Other boxes there say when it was written, and by whom. */
function isSummary(part: Block): boolean {
  return !isMostlyLinks(part) && hasSentence(part);
}

/** A heading above a text can lead to the text itself, or stand in a box with what sums it up. */
function isOpening(part: Block | undefined): boolean {
  if (!part) return false;
  const { element } = part;
  if (HEADING.test(element.nodeName)) return true;
  return Boolean(element.querySelector(TITLE)) && element.querySelectorAll('h1, h2').length > 1;
}

/** Some have a box of their own. */
function isHeading(part: Block | undefined): boolean {
  if (!part) return false;
  const [first] = part.parts;
  if (HEADING.test(part.element.nodeName)) return !isMostlyLinks(part);
  return first?.letters === part.letters && isHeading(first);
}

/** Documents are often listed below a text. Below a whole article, with its title, they can be anybody's. */
function isAttachment(part: Block, text: Block): boolean {
  if (part.files === 0 || part.letters > part.files * LETTERS_OF_FILE || hasHeading(part)) return false;
  const label = part.around?.parts[part.at - 1]?.element.textContent ?? '';
  return !text.element.querySelector('h1, h2') || ATTACHMENT.test(`${label} ${part.element.textContent}`);
}
