import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { type Block, countOwn, countText, isInline, isInside, isMostlyLinks, isText } from './outline';
import { isAlike, isAnswered, isByline, isOfKind, leadsAway, PIECE } from './surroundings';

const [SHORTEST_TITLE, LONG_TITLE, LONGEST_TITLE] = [2, 8, 200];
const CELLS = /^(?:TABLE|TBODY|TR)$/;
const HEADING = /^H[1-6]$/;
const MAIN = 'main, article, [role="main"]';
/** How much of what the finder took must lie in a part. What it took elsewhere is a line of the page's foot, or the like. */
const MOST = 0.8;
const SHARE_OF_APPENDIX = 0.1;
/** A page can have nothing else. */
const WEIGHT_OF_LINK = 0.1;
/** What says less is no line of a text, unless it is a list of facts. */
const LEAST_LETTERS = 40;
const FACTS = 'table, dl, ul, ol, pre';

export interface FoundText {
  readonly element: HtmlElement;
  /** What stands above and below the text in the same box. */
  readonly around: readonly HtmlElement[];
  /** Those of the text, outside of links. */
  readonly letters: number;
}

/**
 * The text of a page goes from its title to the last paragraph of the box in which the finder has `taken` most letters. Between these all
 * belongs to it, and around them what doesn't look like surroundings.
 */
export function findText(
  page: Block,
  taken: ReadonlyMap<Block, number>,
  doubtful: ReadonlySet<Block>,
  name: string,
): FoundText {
  const core = findCore(page, weigh(taken));
  const lines = listLines(core, doubtful);
  const [first = core] = lines;
  const last = lines.findLast((line) => !isAppendix(line, core)) ?? lines.at(-1) ?? core;
  const title = findTitle(page, first, name);
  const text = findBox(core, title, doubtful);
  const around = findAround(text, { core, title, first, last }, doubtful);
  return {
    element: text.element,
    around: around.map(({ element }) => element),
    letters: around.reduce((rest, part) => rest - countText(part), countText(text)),
  };
}

/** How many letters of what the finder took stand in each part of the page. */
function weigh(taken: ReadonlyMap<Block, number>): ReadonlyMap<Block, number> {
  const weights = new Map<Block, number>();
  for (const [block, letters] of taken) {
    const weight = Math.min(letters, countOwn(block)) + letters * WEIGHT_OF_LINK;
    for (let part: Block | undefined = block; part; part = part.around)
      weights.set(part, (weights.get(part) ?? 0) + weight);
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

function listLines(block: Block, doubtful: ReadonlySet<Block>): Block[] {
  const within = block.parts
    .filter((part) => !doubtful.has(part))
    .flatMap((part) => listLines(part, doubtful));
  return isText(block) && !HEADING.test(block.element.nodeName) ? [block, ...within] : within;
}

/** A box of its own with few words can belong to the site. */
function isAppendix(line: Block, core: Block): boolean {
  let box = line;
  while (box.around && box.around !== core) box = box.around;
  return (
    box !== core && !PIECE.test(box.element.nodeName) && countText(box) < countText(core) * SHARE_OF_APPENDIX
  );
}

/** The last main heading above the first line, or else what is named like the page. */
function findTitle(page: Block, first: Block, name: string): Block | undefined {
  const headings: Block[] = [];
  const names: Block[] = [];
  const visit = (block: Block): boolean => {
    if (block.element.nodeName === 'H1' && block.letters > 0 && !isMostlyLinks(block)) headings.push(block);
    else if (isNamed(block, name)) names.push(block);
    return block === first || block.parts.some(visit);
  };
  visit(page);
  return headings.at(-1) ?? names.at(-1);
}

/** Without the name of the site. */
function isNamed({ element, letters, linked, parts }: Block, name: string): boolean {
  if (
    parts.length > 0 ||
    letters > LONGEST_TITLE ||
    (linked > letters / 2 && !HEADING.test(element.nodeName))
  )
    return false;
  const [words = '', whole = ''] = [element.textContent, name].map((text) =>
    text?.replace(/[^\p{L}\p{N}]+/gu, ''),
  );
  return (
    words.length >= SHORTEST_TITLE &&
    (whole.startsWith(words) ||
      (words.length >= LONG_TITLE && whole.includes(words)) ||
      (whole.length >= SHORTEST_TITLE && words.includes(whole)))
  );
}

/** Around the text and its title, what is built like a part of it, and what the page says to be its content. */
function findBox(core: Block, title: Block | undefined, doubtful: ReadonlySet<Block>): Block {
  let text = core;
  while (title && text.around && !isInside(title, text)) text = text.around;
  for (let box = text; box.around; box = box.around) {
    const { parts } = box.around;
    const [before, after] = [parts[box.at - 1], parts[box.at + 1]];
    const isPiece = (part: Block | undefined) =>
      part &&
      (PIECE.test(part.element.nodeName) || holdsTable(part) || isLabel(part)) &&
      !doubtful.has(part) &&
      countText(part) > 0 &&
      !isMostlyLinks(part);
    const goesOn =
      isPiece(before) ||
      (isPiece(after) && !findHeading(after)) ||
      parts.some((part) => part !== box && (isAlike(part, box) || isAnswered(part)));
    if (goesOn) text = box.around;
    else if (box.element.matches(MAIN)) text = box;
  }
  return text;
}

/** A list of links with a heading can belong to the text that it stands in. */
function isChapter(block: Block): boolean {
  const before = block.around?.parts[block.at - 1];
  return isAmongText(block) && Boolean(findHeading(block) ?? (before && isLabel(before)));
}

/** Whether there are paragraphs in the same box, or boxes of the same kind. */
function isAmongText(block: Block): boolean {
  const { parts = [] } = block.around ?? {};
  return (
    block.parts.some(({ element }) => element.nodeName === 'P') ||
    parts.some((part) => PIECE.test(part.element.nodeName) || (part !== block && isOfKind(part, block)))
  );
}

/** Such as a label, or a question to the reader. Sentences, facts, files and code are short, too. */
function saysLittle(block: Block): boolean {
  const { element, linked, placed, pictures, around, at } = block;
  if (countText(block) >= LEAST_LETTERS || pictures > 0 || isInPiece(block)) return false;
  if (linked === 0 && /[。\d]/.test(element.textContent ?? '')) return false;
  if (element.matches(FACTS) || element.querySelector(FACTS)) return false;
  const { parts = [] } = around ?? {};
  const next = parts[at + 1];
  if (isLabel(block) && next && countText(next) > 0 && !isMostlyLinks(next)) return false;
  if (parts.some((part) => part !== block && isOfKind(part, block))) return false;
  return linked + placed > 0 || !element.querySelector('a[href]');
}

/** And nothing else. */
function holdsTable({ element, parts: [only, ...others] }: Block): boolean {
  return element.nodeName === 'TABLE' || Boolean(only && others.length === 0 && holdsTable(only));
}

function isLabel(block: Block): boolean {
  return findHeading(block)?.letters === block.letters;
}

function findHeading(block: Block | undefined): Block | undefined {
  return !block || HEADING.test(block.element.nodeName) ? block : findHeading(block.parts[0]);
}

function isInPiece(block: Block): boolean {
  return PIECE.test(block.element.nodeName) || (block.around !== undefined && isInPiece(block.around));
}

interface Places {
  readonly core: Block;
  readonly title: Block | undefined;
  readonly first: Block;
  readonly last: Block;
}

/** What doesn't belong to the text in its box. From the first to the last line, all does. */
function findAround(
  text: Block,
  { core, title, first, last }: Places,
  doubtful: ReadonlySet<Block>,
): Block[] {
  const found: Block[] = [];
  const marks = [first, last, ...(title ? [title] : [])];
  let place: 'above' | 'beside title' | 'inside' | 'below' = title ? 'above' : 'beside title';
  const isOnWay = (block: Block | undefined) => block && marks.some((mark) => isInside(mark, block));
  /** Such as the first of several answers, when another one is the longest. */
  const isLikeText = (block: Block) =>
    listLines(block, doubtful).length > 0 &&
    block.around?.parts.some((part) => isOnWay(part) && isOfKind(part, block));
  const visit = (block: Block): void => {
    if (block === title) place = 'beside title';
    if (block === first) place = 'inside';
    if (isOnWay(block)) block.parts.forEach(visit);
    else if (place !== 'inside' && !isLikeText(block)) {
      if (doubtful.has(block) || isIdle(block)) found.push(block);
      else block.parts.forEach(visit);
    }
    if (block === last) place = 'below';
  };
  const isIdle = (block: Block): boolean => {
    if ((place === 'beside title' || !isInside(block, core)) && isByline(block)) return true;
    const isOutside = place === 'above' || (place === 'below' && !isInside(block, core));
    if (isOutside && isOnWay(block.around) && saysLittle(block)) return true;
    const isAtEnd = place === 'below' && isInside(block, core);
    const next = block.around?.parts[block.at + 1];
    if (isAtEnd && isLabel(block) && next && !isOnWay(next) && isIdle(next)) return true;
    if (isAtEnd && (isInline(block.element) || !isMostlyLinks(block) || isChapter(block))) return false;
    return !isInPiece(block) && leadsAway(block);
  };
  text.parts.forEach(visit);
  return found;
}
