import { childrenOf, findAll, type HtmlElement, type Maker, moveInto, nodesOf, type Root } from './dom';

const HEADINGS = 'h1, h2, h3, h4, h5, h6';
/** With text below, a heading begins a part of a page. Forms of word processors have headings in cells of their own. */
const PARTS = `:is(${HEADINGS}) + *`;
/** What no column of values holds. */
const TEXT = 'p + p, ul, ol, img, hr, div + *';
const MOST_LINES = 5;
/** More text below a heading is an article, beside which old sites have their menu. */
const LONGEST_VALUE = 500;
/** The last has a remark beside its icon. */
const SAYS_SO = '[role="presentation"], [role="none"], .admonitionblock > table';
/** Old forums write each post as a table of its own, with its author, its date and its number around the text. */
const POST = /^(?:post|comment|message|reply)_?\d+$/i;

/**
 * Many pages, and most mails, are arranged by tables. Of these the cells are left, one below the other, so that each table that stays
 * has values. `hasForms` says that a table with others inside can be a form, as in offices.
 */
export function settleTables(root: Root, maker: Maker, hasForms = false): void {
  for (const table of findAll(root, 'table')) {
    const around = hasForms && table.parentElement?.closest('table');
    if (around && isForm(around)) writeLines(table, maker);
    else if (isLayout(table, hasForms ? isForm(table) : holdsValues(table))) dissolve(table, maker);
    else settleCells(table, maker);
  }
}

function isLayout(table: HtmlElement, isForm: boolean): boolean {
  const rows = rowsOf(table);
  if (table.matches(SAYS_SO) || POST.test(table.getAttribute('id') ?? '')) return true;
  if (!isForm && table.querySelector('table')) return true;
  // The core's parser finds only the first "* + *" of a page, so all are asked for.
  if (!isForm && !hasHead(rows) && findAll(table, PARTS).length > 0) return true;
  const [first, second] = rows.flatMap(childrenOf);
  if (!first || !second) return true;
  if (isIcon(first) && rows.every((row, index) => childrenOf(row).length === (index === 0 ? 2 : 1)))
    return true;
  if (rows.length === 1 && isPicture(first) && rows.flatMap(childrenOf).filter(isFilled).length === 1)
    return true;
  const isColumn = rows.every((row) => childrenOf(row).length === 1);
  // What stands beside its cells only indents them.
  const isIndented = !isColumn && rows.every((row) => childrenOf(row).filter(isFilled).length <= 1);
  const isText =
    (isColumn && findAll(table, TEXT).length > 0) ||
    (isIndented && table.querySelector('div') !== null) ||
    isAnswer(table, rows);
  return (
    (isText && !table.querySelector('th')) ||
    findAll(table, 'pre').some((code) => isListing(code, isColumn ? 1 : rows.length))
  );
}

/** Beside who has written it, forums have the text of an answer. A row that was copied alone is one of values. */
function isAnswer(table: HtmlElement, rows: readonly HtmlElement[]): boolean {
  const around = table.parentElement;
  const isAlone = !around || childrenOf(around).filter(isFilled).length <= 1;
  return rows.length === 1 && !isAlone && findAll(table, 'div + *').length > 0;
}

/** Below a row of heads stand values, whatever is in them. */
function hasHead([first]: readonly HtmlElement[]): boolean {
  const heads = first ? childrenOf(first) : [];
  return heads.length > 1 && heads.every(({ nodeName }) => nodeName === 'TH');
}

/** It marks a remark, whose heading and text stand beside it. */
function isIcon(cell: HtmlElement): boolean {
  return cell.hasAttribute('rowspan') && isPicture(cell);
}

/** Forums put that of the author beside each answer. */
function isPicture(cell: HtmlElement): boolean {
  return !isFilled(cell) && cell.querySelector('img') !== null;
}

function isFilled({ textContent }: HtmlElement): boolean {
  return Boolean(textContent?.trim());
}

/** A few commands have room in a cell. */
function isListing({ textContent }: HtmlElement, rowCount: number): boolean {
  const lines = textContent?.trim().split('\n') ?? [];
  return lines.length > 1 && (rowCount === 1 || lines.length > MOST_LINES);
}

/** Several rows hold several values: they belong together. */
function isForm(table: HtmlElement): boolean {
  return rowsOf(table).filter((row) => childrenOf(row).filter(isFilled).length > 1).length > 1;
}

/** Where most cells have headings, each is a part of the page. One that has some is still a value. */
function holdsValues(table: HtmlElement): boolean {
  if (!isForm(table) || table.querySelector('table')) return false;
  const cells = rowsOf(table).flatMap(childrenOf);
  const parts = cells.filter((cell) => findAll(cell, PARTS).length > 0);
  const isShort = ({ textContent }: HtmlElement) => (textContent ?? '').length <= LONGEST_VALUE;
  return parts.length <= cells.length / 2 && parts.every(isShort);
}

function dissolve(table: HtmlElement, maker: Maker): void {
  const captions = childrenNamed(table, 'CAPTION');
  const cells = rowsOf(table).flatMap(childrenOf);
  for (const cell of [...captions, ...cells]) {
    const part = maker.createElement('div');
    // These tell whether it is a menu, or one of several answers, and what a link leads to.
    const name = cell.getAttribute('class') || cell.parentElement?.getAttribute('class');
    if (name) part.setAttribute('class', name);
    const id = cell.getAttribute('id');
    if (id) part.setAttribute('id', id);
    moveInto(part, cell);
    table.before(part);
  }
  table.remove();
}

/** Within a cell of a form, each row is a line. */
function writeLines(table: HtmlElement, maker: Maker): void {
  for (const row of rowsOf(table)) {
    const line = maker.createElement('div');
    for (const part of childrenOf(row).flatMap(nodesOf)) {
      if (line.firstChild) line.append(' ');
      if (part.nodeName === 'P') moveInto(line, part);
      else line.append(part);
    }
    table.before(line);
  }
  table.remove();
}

/** In a cell, headings and code are lines of words. */
function settleCells(table: HtmlElement, maker: Maker): void {
  for (const heading of findAll(table, HEADINGS)) {
    const line = maker.createElement('div');
    moveInto(line, heading);
    heading.replaceWith(line);
  }
  for (const block of findAll(table, 'pre')) {
    const lines = (block.textContent ?? '').trim().split('\n');
    for (const [index, line] of lines.entries()) {
      const code = maker.createElement('code');
      // A cell would lose the blanks that indent it.
      code.append(line.replace(/^\s+/, (blanks) => '\u00a0'.repeat(blanks.length)));
      block.before(...(index > 0 ? [maker.createElement('br')] : []), code);
    }
    block.remove();
  }
}

function rowsOf(table: HtmlElement): HtmlElement[] {
  const sections = childrenNamed(table, 'THEAD', 'TBODY', 'TFOOT');
  return [table, ...sections].flatMap((section) => childrenNamed(section, 'TR'));
}

function childrenNamed(parent: HtmlElement, ...names: string[]): HtmlElement[] {
  return childrenOf(parent).filter((child) => names.includes(child.nodeName));
}
