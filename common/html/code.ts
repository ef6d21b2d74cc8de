import { raisedText } from '../markdown/raisedText';
import {
  childrenOf,
  classOf,
  filterAll,
  findAll,
  type HtmlElement,
  type HtmlNode,
  isBlock,
  isElement,
  type Maker,
  moveInto,
  nodesOf,
  type Page,
  type Root,
  styleOf,
  unwrap,
} from './dom';
import { countLetters } from './pageParts';
import { breakLines } from './styledLines';

const TOOLS = 'button, [role="button"], input[type="checkbox"], script, style';
/** What counts the lines. */
const NUMBERS =
  /(?:^|\s)(?:hljs-ln-numbers|pre-numbering|code-snippet__line-index|linenos?|lineno|line-numbers-wrapper|line-number|gutter|blob-num)(?:\s|$)/;
/** What browsers copy of a page that draws each line of code as a row. */
const CODE_STYLE = /^(?=.*white-space:\s*pre(?![\w-])).*font-family:[^;]*mono/is;
const CODE_CELL = '.blob-code, .gutter + .code';
/** Forums, manuals and editors in pages write each line of code as a box or an item of its own, beside its number. */
const EDITOR = '.CodeMirror:has(.CodeMirror-line), .cm-editor:has(.cm-line)';
const LINED = `.blockcode:has(li), .fragment:has(> div.line), ${EDITOR}`;
const LINE = 'li, div.line, .CodeMirror-line, .cm-line';
/** Whatever else stands around code is a part of the line. */
const BOX = ':not(code, b, em, font, i, mark, small, span, strong, u)';
/** What no code holds. */
const OTHERS = 'img, svg, canvas, math, [data-latex]';
/** The other text of a picture that only marks a line, for what is said of it below. */
const LINE_MARK = /^\(?\w{1,2}\)?$/;
/** What a button beside the language says. Others are drawn. */
const COPY = /(?:copy|复制).*/is;
const ONLY_COPY = /^(?:copy(?: code)?|复制(?:代码)?)$/i;
const LANGUAGE = /\b(?:(?:language|lang|highlight-source)-|brush: ?)([\w+#-]+)/;

/**
 * Pages colour their code, count its lines, and put its language and a button beside it. Here each block holds its text alone. That
 * comes before all else: a long listing has more elements than the rest of its page.
 */
export function settleCode(root: Page, maker: Maker): void {
  for (const table of findAll(root, 'table')) settleListing(table, maker);
  for (const numbers of filterAll(root, isCount)) numbers.remove();
  for (const box of findAll(root, LINED)) settleLined(box, maker);
  for (const code of findAll(root, 'code:has(br)')) settleBroken(code, maker);
  for (const block of findAll(root, 'pre')) {
    for (const tool of findAll(block, TOOLS)) tool.remove();
    for (const tool of findAll(block, '[class*="copy" i]:not(code)'))
      if (ONLY_COPY.test(tool.textContent?.trim() ?? '')) tool.remove();
    // Such as the sign by which the code is copied.
    for (const drawing of findAll(block, 'svg'))
      if (countLetters(drawing, 'title, desc') === 0) drawing.remove();
    const source = findSource(block);
    // Buttons, too.
    if (source !== block) for (const image of findAll(block, 'img[alt=""]:not(code *)')) image.remove();
    if (isDrawn(source)) continue;
    const language = findLanguage(block);
    for (const label of [block.previousElementSibling, block.nextElementSibling])
      if (label?.matches('div, .lang') && names(label, language)) label.remove();
    const listing = createListing(readLines(source), language, maker);
    // A drawing of what the code says stays below it.
    (isDrawn(block) ? source : block).replaceWith(listing);
  }
}

/** A block with pictures or formulas is text that keeps its lines. */
export function dissolveDrawnCode(root: Root, maker: Maker): void {
  for (const block of findAll(root, 'pre')) {
    if (!isDrawn(block)) continue;
    // Of words that are set as code, no picture would be left.
    for (const code of findAll(block, 'code:has(img)')) unwrap(code);
    const text = maker.createElement('div');
    moveInto(text, block);
    breakLines(text, maker);
    block.replaceWith(text);
  }
}

function settleLined(box: HtmlElement, maker: Maker): void {
  for (const hint of findAll(box, '.lineno, .ttc, .foldclosed, .clipboard')) hint.remove();
  const lines = findAll(box, LINE);
  if (!box.matches(EDITOR) && (isDrawn(box) || !areAll(lines, box))) return;
  const text = lines.map((line) => readLines(line).replace(/\n$/, '')).join('\n');
  box.replaceWith(createListing(text, '', maker));
}

/** Elsewhere, other words stand in a box of that name, or in lines within lines. */
function areAll(lines: readonly HtmlElement[], box: HtmlElement): boolean {
  const words = (parts: readonly HtmlElement[]) =>
    parts.map((part) => part.textContent?.replace(/\s/g, '')).join('');
  return words([box]).replace(/(?:复制代码|複製代碼|copycode)$/i, '') === words(lines);
}

/** Manuals part the lines of their code by breaks. */
function settleBroken(code: HtmlElement, maker: Maker): void {
  const text = readLines(code);
  const box = code.closest(BOX);
  if (!text.trim().includes('\n') || !box || code.closest('pre, td, a, h1, h2, h3, h4, h5, h6')) return;
  // Within a sentence, it can be bold or a link, too.
  const isAlone = box.textContent?.trim() === code.textContent?.trim();
  if (!isAlone || isDrawn(code) || box.querySelector('input')) return;
  // Some systems end the line of the page there, too.
  const isTwice = /<br[^>]*>\n/i.test(code.innerHTML);
  const listing = createListing(isTwice ? text.replaceAll('\n\n', '\n') : text, '', maker);
  // A paragraph would be parted by it, into two empty ones.
  (box.nodeName === 'P' && !isDrawn(box) ? box : code).replaceWith(listing);
}

function createListing(text: string, language: string, maker: Maker): HtmlElement {
  const [block, code] = [maker.createElement('pre'), maker.createElement('code')];
  // No language takes the no-break spaces that keep an indentation in HTML.
  code.append(text.replaceAll('\u00a0', ' ').replace(/^\n+/, '').trimEnd());
  if (language) code.setAttribute('class', `language-${language}`);
  block.append(code);
  return block;
}

/** Many pages lay code out as a table, with the numbers of the lines beside it. */
function settleListing(table: HtmlElement, maker: Maker): void {
  const around = table.closest('pre');
  if (!around && !table.querySelector(`pre, ${CODE_CELL}, td[style*="mono"]`)) return;
  const rows = findAll(table, 'tr').map(childrenOf);
  const code = rows.flatMap((cells) => cells.at(-1) ?? []);
  const others = rows.flatMap((cells) => cells.slice(0, -1)).filter((cell) => cell.textContent?.trim());
  if (code.length === 0 || isDrawn(table) || !isCode(code, others)) return;
  const text = code.map((cell) => readLines(cell).replace(/\n$/, '')).join('\n');
  // Some have it in a `code` without a `pre`, in which it would be words of a line.
  const box = table.closest('code') ?? table;
  if (around) table.replaceWith(text);
  else box.replaceWith(createListing(text, findLanguage(box), maker));
}

/** The numbers of lines are set like the code. Others are the user's data, as in a table of steps and their commands. */
function isCode(cells: readonly HtmlElement[], others: readonly HtmlElement[]): boolean {
  const isListed = (cell: HtmlElement) => cell.matches(CODE_CELL) || isInPre(cell);
  if (cells.every(isListed) && others.every((cell) => NUMBERS.test(classOf(cell)) || isInPre(cell)))
    return areInOrder(others);
  return others.length === 0 && cells.every((cell) => CODE_STYLE.test(styleOf(cell)));
}

function areInOrder(cells: readonly HtmlElement[]): boolean {
  const [first = '', ...numbers] = cells.flatMap((cell) => readLines(cell).trim().split(/\s+/));
  return (
    /^\d*$/.test(first) && numbers.every((number, index) => Number(number) === Number(first) + index + 1)
  );
}

function isInPre(cell: HtmlElement): boolean {
  return (
    cell.closest('pre') !== null ||
    cell.querySelector('pre')?.textContent?.trim() === cell.textContent?.trim()
  );
}

function isCount(part: HtmlElement): boolean {
  if (!NUMBERS.test(classOf(part)) || !/^[\s\d]*$/.test(part.textContent ?? '')) return false;
  // Elsewhere it is the number of a bus, or the space between pictures.
  const isBesideCode = part.closest('pre') ?? part.parentElement?.querySelector(`pre, code, ${CODE_CELL}`);
  return Boolean(isBesideCode) && !part.querySelector('img');
}

/** Some have an element for each line, and others mark one word of a text that stands in the block itself. */
function findSource(block: HtmlElement): HtmlElement {
  const [code, ...others] = findAll(block, 'code');
  const hasWords = nodesOf(block).some(
    ({ nodeName, textContent }) => nodeName === '#text' && textContent?.trim(),
  );
  return code && others.length === 0 && !hasWords ? code : block;
}

function readLines(node: HtmlNode): string {
  if (node.nodeName === '#text') return node.textContent ?? '';
  if (node.nodeName === 'BR') return '\n';
  if (!isElement(node)) return '';
  if (node.nodeName === 'IMG') return `(${readMark(node)})`;
  const parts = nodesOf(node);
  // Some sites put each line of code into an element of its own.
  const areLines =
    node.nodeName === 'PRE' && parts.length > 1 && parts.every(({ nodeName }) => nodeName === 'CODE');
  let text = '';
  for (const part of parts) {
    const words = readLines(part);
    const isLine = areLines || isDrawnAsLine(part);
    if (isLine && text !== '' && !text.endsWith('\n')) text += '\n';
    text += isLine && !words.endsWith('\n') ? `${words}\n` : words;
  }
  return node.nodeName === 'SUP' ? raisedText(text) : text;
}

/** With the HTML, browsers copy what the page's style sheet makes of it. */
function isDrawnAsLine(node: HtmlNode): boolean {
  return isBlock(node) || (isElement(node) && /display:\s*block/.test(styleOf(node)));
}

function names(label: HtmlElement, language: string): boolean {
  const signs = findAll(label, 'img').map((sign) => sign.getAttribute('alt'));
  const words = [label.textContent?.trim() ?? '', ...signs].join('');
  if (ONLY_COPY.test(words)) return true;
  return language !== '' && words.replace(COPY, '').trim().toLowerCase() === language.toLowerCase();
}

function findLanguage(block: HtmlElement): string {
  // Jekyll names it two boxes further out.
  const holders = [
    block.querySelector('code'),
    block,
    block.parentElement,
    block.closest('.highlighter-rouge'),
  ];
  const classes = holders.map((element) => element?.getAttribute('class') ?? '').join(' ');
  // Hexo names it there alone.
  const figure = block.parentElement?.matches('figure.highlight') ? classOf(block.parentElement) : '';
  return LANGUAGE.exec(classes)?.[1] ?? /^highlight (?!plain)([\w+#-]+)/.exec(figure)?.[1] ?? '';
}

function isDrawn(block: HtmlElement): boolean {
  return findAll(block, OTHERS).some((part) => !LINE_MARK.test(part.getAttribute('alt') ?? ''));
}

function readMark(picture: HtmlElement): string {
  return picture.getAttribute('alt')?.replace(/[()]/g, '') ?? '';
}
