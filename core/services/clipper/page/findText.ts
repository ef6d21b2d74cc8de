import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { findFootnotes } from './footnotes';
import learned from './learned.json';
import { type Block, countOwn, isInside, isMostlyLinks, outline } from './outline';
import { type Line, readLines } from './signs';

/** In doubt a line stays: a reader deletes one too many in a second, but never learns of one that is missing. */
const LEAST = -1.2;
const LEAST_OF_PROSE = -1.8;
const LEAST_AMONG_TEXT = -2.5;
/** Sites have none around their texts. */
const LEAST_OF_CODE = -5;
const DOUBT_IN_ANSWERS = 0.5;
const WORST_NAME = -1.2;
/** One line that is sure doesn't outweigh the others. */
const MOST = 4;
/** So many lines speak for all that are built alike. */
const ENOUGH = 100;
const [LONGEST_LABEL, LONGEST_HEADING] = [40, 100];
const MOST_PLACED = 0.8;
/** When an article was written, or who has. */
const ORIGIN =
  /(?:19|20)\d\d\s*[-./年]\s*\d{1,2}|(?:\d{1,2}\.? \p{L}{3,}\.?|\p{L}{3,}\.? \d{1,2}),? (?:19|20)\d\d|^\s*(?:By \p{Lu}|作者[:：])/u;
export const FIRST_PAGE = /^(?:(?:https?:)?\/\/[^/?#]+\/?|\/)$/i;
const HEADING = /^H[1-6]$/;
const ABOVE_CONTENTS = 'h1, h2, h3, h4, h5, h6, .toc > p';
const NUMBER = /^\s*[[(]?[\d*†‡]{1,3}[\])]?\s*$/;
const TIME = /^\s*\d{1,2}(?:[:：]\d\d|月\s*\d)/;

export interface FoundText {
  readonly heading: HtmlElement | undefined;
  /** All of the page that doesn't belong to it. */
  readonly around: readonly HtmlElement[];
  /** Those of the text, outside of links. */
  readonly letters: number;
}

/**
 * Which lines of a page are its text is learned from pages in which it is marked: `npm run learn`. Where a clip lacks a part, such a
 * page teaches it. `leftOut` is not looked at.
 */
export function findText(
  body: HtmlElement,
  { title, address }: { readonly title: string; readonly address: string },
  leftOut: readonly HtmlElement[] = [],
): FoundText {
  const page = outline(body, new Set(leftOut));
  const lines = readLines(page, title, address);
  const values = judgeLines(lines);
  const footnotes = findFootnotes(body);
  const isText = lines.map(
    (line, at) =>
      line.isTitle ||
      isFootnote(line.block, footnotes) ||
      ((values[at] ?? 0) > getLimit(line) && !isOfContents(line, lines[at + 1])),
  );
  // What stands between two lines of a text belongs to it.
  const isTextBeside = (at: number, { around }: Block) =>
    isText[at] === true && lines[at]?.block.around === around;
  for (const [at, { block }] of lines.entries()) {
    const isBetween = isTextBeside(at - 1, block) && isTextBeside(at + 1, block);
    isText[at] ||= isBetween && (values[at] ?? 0) > LEAST_AMONG_TEXT;
  }
  // A heading stays above what it names.
  for (let at = lines.length - 2; at >= 0; at--) {
    const [line, next] = [lines[at], lines[at + 1]];
    if (line && next && !line.isTitle && isLabelOf(line.block, next.block))
      isText[at] ||= isText[at + 1] ?? false;
  }
  // Above nothing but the contents of the page, it goes with them.
  for (const [at, { block, isTitle }] of lines.entries()) {
    const [next, afterNext] = lines.slice(at + 1, at + 3);
    if (isTitle || !block.element.matches(ABOVE_CONTENTS) || !next || !isOfContents(next, afterNext))
      continue;
    // Such a link names no part of the page: it is for a script.
    if (findLink(next.block)?.getAttribute('href') === '#') continue;
    const end = lines.findIndex((line, other) => other > at && !isBelow(line.block, block));
    isText[at] &&= isText.slice(at + 1, end < 0 ? undefined : end).includes(true);
  }
  const kept = new Set<Block>();
  const text = lines.filter((line, at) => isText[at] && !isLogo(line));
  for (const { block } of text)
    for (let box: Block | undefined = block; box && !kept.has(box); box = box.around) kept.add(box);
  const listRest = (block: Block): HtmlElement[] =>
    // A row has as many cells as the others.
    block.element.nodeName === 'TR'
      ? []
      : block.parts.flatMap((part) => (kept.has(part) ? listRest(part) : [part.element]));
  return {
    heading: lines.find((line) => line.isTitle)?.block.element,
    around: [...leftOut, ...listRest(page)],
    letters: text.reduce((sum, { block }) => sum + countOwn(block), 0),
  };
}

/** Above a text, it would keep the row of a table in which it stands beside the menu. It leads to the first page of the site. */
function isLogo({ block, signs }: Line): boolean {
  const isPicture = block.letters === 0 && block.linkedPictures > 0 && signs.place < 0;
  const link = isPicture ? findLink(block) : undefined;
  let row: Block | undefined = FIRST_PAGE.test(link?.getAttribute('href') ?? '') ? block : undefined;
  while (row && row.element.nodeName !== 'TR') row = row.around;
  return row !== undefined && isMostlyLinks(row);
}

function findLink({ element }: Block): HtmlElement | null | undefined {
  return element.closest('a') ?? element.querySelector('a');
}

function isFootnote({ element, around }: Block, footnotes: ReadonlySet<object>): boolean {
  return (
    footnotes.size > 0 && (footnotes.has(element) || (around !== undefined && isFootnote(around, footnotes)))
  );
}

/** It stands between the title, if there is one, and the text. */
function isOrigin({ block, signs }: Line): boolean {
  const isBelowTitle = signs.place === -1 && signs.stepsFromTitle >= 0;
  const isLabel = signs.letters <= LONGEST_HEADING && !isMostlyLinks(block);
  return isBelowTitle && isLabel && ORIGIN.test(block.element.textContent ?? '');
}

/**
 * What leads to the parts of the page itself: in a note they stand below anyway. The number of a footnote is none, nor is a programme,
 * which also tells when each part begins.
 */
function isOfContents({ block, signs }: Line, next: Line | undefined): boolean {
  const { textContent } = block.element;
  const leadsWithin = signs.placed > MOST_PLACED && block.element.matches('li, a, div, .toc dt');
  const tellsMore = NUMBER.test(textContent ?? '') || TIME.test(textContent ?? '');
  return leadsWithin && !tellsMore && !(next && unfolds(block, next.block));
}

/** A press on a question shows the answer below it. */
function unfolds({ element, around }: Block, below: Block): boolean {
  const link = element.nodeName === 'A' ? element : element.querySelector('a');
  const place = link?.getAttribute('href')?.slice(1);
  if (!place) {
    // The number of an answer, or what one can do with it, stands above a text as well.
    const isQuestion = link === element || /[?？]\s*$/.test(element.textContent ?? '');
    return isQuestion && around?.parts.length === 2 && isInside(below, around) && !isMostlyLinks(below);
  }
  let box: Block | undefined = below;
  while (box && box.element.getAttribute('id') !== place) box = box.around;
  return box !== undefined;
}

/**
 * Sentences in a box whose name says nothing against them are as likely text as those among others. Where people answer each other, a
 * few words can be what a reader has come for.
 */
function getLimit(line: Line): number {
  const { block, isAmongText, isProse, names, signs } = line;
  if (block.element.nodeName === 'PRE') return LEAST_OF_CODE;
  if (isAmongText || isOrigin(line)) return LEAST_AMONG_TEXT;
  const known: Weights = learned.names;
  const isNamedSo = names.some((name) => Object.hasOwn(known, name) && (known[name] ?? 0) < WORST_NAME);
  const least = isProse && !isNamedSo ? LEAST_OF_PROSE : LEAST;
  return signs.isDiscussion && !isMostlyLinks(block) ? least - DOUBT_IN_ANSWERS : least;
}

/** What follows in another box is not what it names. */
function isLabelOf(block: Block, next: Block): boolean {
  const { element, letters } = block;
  const isLabel =
    HEADING.test(element.nodeName) ||
    (letters <= LONGEST_LABEL && /[:：?？]\s*$/.test(element.textContent ?? ''));
  return isLabel && letters <= LONGEST_HEADING && isBeside(next, block);
}

/** Up to the next heading as large. */
function isBelow(next: Block, heading: Block): boolean {
  const [name, rank] = [next.element.nodeName, heading.element.nodeName];
  return isBeside(next, heading) && !(HEADING.test(name) && name <= rank);
}

function isBeside(next: Block, { around }: Block): boolean {
  let box = around;
  while (box?.parts.length === 1) box = box.around;
  return box !== undefined && isInside(next, box);
}

/** How much speaks for each. What is built alike, such as the entries of a list or all answers, stays or goes together. */
function judgeLines(lines: readonly Line[]): readonly number[] {
  const groups = new Map<string, { sum: number; count: number }>();
  const found = lines.map((line) => {
    const { place, stepsFromCore } = line.signs;
    const key = [line.kinds, isMostlyLinks(line.block), place, stepsFromCore].join();
    const group = groups.get(key) ?? { sum: 0, count: 0 };
    groups.set(key, group);
    if (group.count === ENOUGH) return group;
    const value = judge(measure(line, learned), learned.trees);
    group.sum += Math.max(-MOST, Math.min(MOST, value));
    group.count++;
    return group;
  });
  return found.map(({ sum, count }) => sum / count);
}

type Weights = Readonly<Record<string, number>>;

/** The learner asks for the same, with weights that it has found so far. */
export function measure(
  { signs, names, words, labels }: Line,
  weights: { names: Weights; words: Weights },
): number[] {
  const weigh = (found: readonly string[], known: Weights) => {
    const values = [...new Set(found)].map((word) => (Object.hasOwn(known, word) ? (known[word] ?? 0) : 0));
    return [values.reduce((sum, value) => sum + value, 0), Math.min(0, ...values), Math.max(0, ...values)];
  };
  return [
    ...Object.values(signs),
    ...weigh(names, weights.names),
    ...weigh(words, weights.words),
    ...weigh(labels, weights.words),
  ];
}

/** How much speaks for a line: each tree mends what those before it judge wrongly. */
export function judge(signs: readonly number[], trees: readonly Tree[]): number {
  return trees.reduce((sum, tree) => sum + descend(tree, signs), 0);
}

/** A node is a value, or the number of a sign, its limit, and the nodes for less and for more. */
type Tree = readonly (readonly number[])[];

function descend(tree: Tree, signs: readonly number[]): number {
  let node = tree[0] ?? [];
  while (node.length > 1) {
    const [sign = 0, limit = 0, less = 0, more = 0] = node;
    node = tree[(signs[sign] ?? 0) <= limit ? less : more] ?? [];
  }
  return node[0] ?? 0;
}
