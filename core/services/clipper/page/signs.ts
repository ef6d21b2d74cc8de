import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { isDiscussion } from './isDiscussion';
import { type Block, countOwn, countOwnLetters, hasSentence, isInside, isMostlyLinks } from './outline';

const MOST = 0.55;
const LEAST_LETTERS = 12;
/** A long listing doesn't outweigh what people say about it. */
const MOST_OF_CODE = 100;
const [LONGEST_LINE, LONGEST_LABEL] = [60, 40];
const [SHORTEST_TITLE, LONGEST_TITLE] = [3, 200];
const [FEWEST_ALIKE, LEVELS] = [3, 4];
/** Pieces of a text. All else can hold a whole one. */
const PIECE =
  /^(?:P|PRE|BLOCKQUOTE|UL|OL|DL|LI|DT|DD|FIGURE|DETAILS|TABLE|TBODY|THEAD|TFOOT|TR|TD|TH|H[1-6])$/;
const BESIDE = `nav, header, footer, aside, form, ${'navigation banner contentinfo complementary search menu menubar toolbar dialog'
  .split(' ')
  .map((role) => `[role="${role}"]`)
  .join()}`;
const ROW = /^(?:DIV|LI|ARTICLE|SECTION|TABLE|TR|DL|DD) \S/;

/** What can be seen of a line, whatever language it is written in. Shares are those of letters. */
export interface Signs {
  readonly letters: number;
  readonly pictures: number;
  readonly linkedPictures: number;
  /** What only leads to another page, to another site, and to another place of this page. */
  readonly linked: number;
  readonly abroad: number;
  readonly placed: number;
  readonly linkedInBox: number;
  readonly linesInBox: number;
  readonly files: number;
  /** How many lines of the page stand in boxes of the same names. */
  readonly alike: number;
  /** What a row of boxes with one name, such as answers, has of the page. */
  readonly shareOfRow: number;
  /** The core is the smallest box with most of the sentences. How far out of it, and of the title's box, one must go to meet the line. */
  readonly stepsFromCore: number;
  readonly stepsFromTitle: number;
  readonly shareOfCore: number;
  /** How long the largest part around the line is, beside the core. */
  readonly partToCore: number;
  /** Whether that part has the same name as the one beside it in which the core stands. */
  readonly isLikeCore: number;
  /** Above the title (-2), above the text, in it (0), or below. */
  readonly place: number;
  readonly linesBelowText: number;
  readonly shareAbove: number;
  readonly isDiscussion: number;
}

export interface Line {
  readonly block: Block;
  /** The kinds of the boxes around it, and its own. */
  readonly kinds: string;
  readonly signs: Signs;
  /** Those of the boxes that don't hold the core. */
  readonly names: readonly string[];
  /** Long lines have none: what they tell of says nothing about them. */
  readonly words: readonly string[];
  /** Those of the short lines above it that name the boxes around it. */
  readonly labels: readonly string[];
  readonly isTitle: boolean;
  /** Between its first and last sentence in the same box, or in one of the same name beside it. */
  readonly isAmongText: boolean;
  readonly isProse: boolean;
}

export function readLines(page: Block, title: string, address: string): readonly Line[] {
  const blocks = listLines(page);
  const prose = new Set(blocks.filter(saysSomething));
  const core = findCore(page, prose);
  const fromCore = countSteps(core);
  const isText = (block: Block) => isInside(block, core) && (block.isWhole || prose.has(block));
  const first = Math.max(blocks.findIndex(isText), 0);
  const last = Math.max(blocks.findLastIndex(isText), first);
  const heading = blocks.slice(0, first + 1).findLastIndex((block) => isTitle(block, title));
  const fromTitle = countSteps(blocks[heading]);
  const alike = new Map<string, number>();
  const kinds = blocks.map((block) => listBoxes(block).slice(0, LEVELS).map(findKind).join());
  for (const kind of kinds) alike.set(kind, (alike.get(kind) ?? 0) + 1);
  const rows = measureRows(page);
  const starts = new Map<Block, number>();
  const ofDiscussion = Number(isDiscussion(address));

  return blocks.map((block, at) => {
    const boxes = listBoxes(block);
    const outside = boxes.slice(
      0,
      boxes.findIndex((box) => fromCore.has(box)),
    );
    const part = outside.at(-1) ?? block;
    // What stands in one part is judged alike.
    if (!starts.has(part)) starts.set(part, at);
    const start = starts.get(part) ?? at;
    const box = boxes.find((around) => around !== block && around.parts.length > 1) ?? page;
    const countFrom = (steps: ReadonlyMap<Block, number>) =>
      steps.get(boxes.find((around) => steps.has(around)) ?? page) ?? -1;
    const signs = {
      letters: countOwnLetters(block),
      pictures: block.pictures,
      linkedPictures: block.linkedPictures,
      linked: block.linked / Math.max(block.letters, 1),
      abroad: block.abroad / Math.max(block.letters, 1),
      placed: block.placed / Math.max(block.letters, 1),
      linkedInBox: box.linked / Math.max(box.letters, 1),
      linesInBox: box.lines,
      files: block.files,
      alike: alike.get(kinds[at] ?? '') ?? 1,
      shareOfRow: rows.get(block) ?? 0,
      stepsFromCore: countFrom(fromCore),
      stepsFromTitle: countFrom(fromTitle),
      shareOfCore: core.letters / Math.max(page.letters, 1),
      partToCore: part.letters / Math.max(core.letters, 1),
      isLikeCore: Number(
        isNamed(part) &&
          part.around?.parts.some((other) => fromCore.has(other) && findKind(other) === findKind(part)),
      ),
      place: at < heading ? -2 : at < first ? -1 : at > last ? 1 : 0,
      linesBelowText: Math.max(start - last, 0),
      shareAbove: start / blocks.length,
      isDiscussion: ofDiscussion,
    };
    const names = outside.flatMap(({ element }) => readNames(element));
    return {
      block,
      kinds: kinds[at] ?? '',
      signs,
      names,
      words: readWords(block),
      labels: outside.flatMap(listLabels).flatMap(readWords),
      isProse: prose.has(block),
      isTitle: at === heading,
      isAmongText: signs.isLikeCore === 1 || (signs.place === 0 && signs.stepsFromCore === 0),
    };
  });
}

function listLines(block: Block): Block[] {
  const within = block.parts.flatMap(listLines);
  return block.lines > within.length ? [block, ...within] : within;
}

function saysSomething(block: Block): boolean {
  return countOwnLetters(block) >= LEAST_LETTERS && !isMostlyLinks(block) && hasSentence(block);
}

function findCore(page: Block, prose: ReadonlySet<Block>): Block {
  const texts = new Map<Block, number>();
  const measure = (block: Block): number => {
    const most = block.isWhole ? MOST_OF_CODE : Infinity;
    const own = block.isWhole || prose.has(block) ? Math.min(countOwn(block), most) : 0;
    const isLarge = block.letters > page.letters / 2;
    const within = block.parts.reduce((sum, part) => sum + measure(part), own);
    const text = block.element.matches(BESIDE) && !isLarge ? 0 : within;
    texts.set(block, text);
    return text;
  };
  const least = measure(page) * MOST;
  const narrow = (box: Block): Block => {
    const inner = box.parts.find(
      (part) => (texts.get(part) ?? 0) > least && !PIECE.test(part.element.nodeName) && !isListing(part),
    );
    return inner ? narrow(inner) : box;
  };
  return narrow(page);
}

/** Many sites put a box around their code. What explains it stands outside. */
function isListing({ isWhole, parts }: Block): boolean {
  return isWhole || (parts.length > 0 && parts.every(isListing));
}

/** From the inside out. */
function listBoxes(block: Block): Block[] {
  const boxes: Block[] = [];
  for (let box: Block | undefined = block; box; box = box.around) boxes.push(box);
  return boxes;
}

/** The first line of the box that it stands in, and the line above it. */
function listLabels(block: Block): Block[] {
  const { parts = [] } = block.around ?? {};
  if (block.at === 0) return [];
  const labels = new Set([parts[0], parts[block.at - 1]]);
  return Array.from(labels).flatMap((label) => (label && label.letters < LONGEST_LABEL ? [label] : []));
}

function countSteps(block: Block | undefined): ReadonlyMap<Block, number> {
  return new Map(block && listBoxes(block).map((box, steps) => [box, steps]));
}

/** Of several rows within each other the outermost counts. */
function measureRows(page: Block): ReadonlyMap<Block, number> {
  const shares = new Map<Block, number>();
  const visit = (block: Block, share: number): void => {
    shares.set(block, share);
    const rows = new Map<string, { count: number; letters: number }>();
    for (const part of block.parts) {
      const { count, letters } = rows.get(findKind(part)) ?? { count: 0, letters: 0 };
      rows.set(findKind(part), { count: count + 1, letters: letters + part.letters });
    }
    for (const part of block.parts) {
      const { count, letters } = rows.get(findKind(part)) ?? { count: 0, letters: 0 };
      visit(part, share || (count >= FEWEST_ALIKE && ROW.test(findKind(part)) ? letters / page.letters : 0));
    }
  };
  visit(page, 0);
  return shares;
}

/** A plain box says nothing of its kind. */
function isNamed(block: Block): boolean {
  return / \S|^(?:ARTICLE|SECTION) /.test(findKind(block));
}

function findKind({ element }: Block): string {
  const [name = ''] = element.getAttribute('class')?.trim().split(/\s+/) ?? [];
  return `${element.nodeName} ${name}`;
}

/** The last main heading, or what begins the name of the page. */
function isTitle({ element, letters, linked }: Block, title: string): boolean {
  if (element.nodeName === 'H1') return true;
  if (letters <= SHORTEST_TITLE || letters > LONGEST_TITLE || linked > letters / 2) return false;
  const key = toKey(element.textContent);
  return key !== '' && toKey(title).startsWith(key);
}

/** Names are compared without blanks and signs. */
export function toKey(text: string | null): string {
  return (text ?? '').replace(/[^\p{L}\p{N}]+/gu, '');
}

function readNames(element: HtmlElement): readonly string[] {
  const names = [element.nodeName, ...['class', 'id', 'role'].map((name) => element.getAttribute(name))].join(
    ' ',
  );
  const words = names.replace(/([a-z\d])([A-Z])/g, '$1 $2').toLowerCase();
  return words.split(/[^a-z]+/).filter((word) => word.length > 1);
}

/** Chinese and Japanese have no spaces: two signs each tell enough. */
function readWords({ element, letters }: Block): readonly string[] {
  if (letters > LONGEST_LINE) return [];
  const text = element.textContent?.toLowerCase() ?? '';
  return (text.match(/[\u3040-\u30ff\u4e00-\u9fff]+|[^\P{L}\u3040-\u30ff\u4e00-\u9fff]+|©/gu) ?? []).flatMap(
    (word) =>
      /[\u3040-\u30ff\u4e00-\u9fff]/.test(word)
        ? Array.from(word.slice(1), (sign, at) => `${word[at]}${sign}`)
        : [word],
  );
}
