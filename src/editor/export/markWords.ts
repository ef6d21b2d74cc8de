import { listCellWords } from '../../markdown/text/cellWords';

/** In letters: what stands side by side on a page, and what the edges of a cell take of it. */
const LINE = 74;
const CELL_EDGES = 3;

/** Where a browser would break a word that has room. */
const GAP = /[-/\s\p{Script=Han}]/u;

/** Chinese words are mostly shorter. */
const SENTENCE = /(?:\p{Script=Han}\P{Script=Han}*){6}/u;

const CHINESE_WORD = /\p{Script=Han}{2}/u;

/** Marks the long words of a table that may be broken, because its columns have no room for them, and those that stay whole. */
export function markWords(table: HTMLTableElement): void {
  const cells = [...table.querySelectorAll<HTMLTableCellElement>('th, td')];
  for (const cell of cells) {
    const text = cell.textContent ?? '';
    const isLong = SENTENCE.test(text) || listCellWords(text).some(({ staysWhole }) => !staysWhole);
    if (isLong) cell.classList.add('export-long-text');
    else if (CHINESE_WORD.test(text)) cell.classList.add('export-chinese-word');
  }
  const texts = cells.flatMap((cell) => listTexts(cell).map((text) => ({ text, column: cell.cellIndex })));
  const columns: number[] = [];
  for (const { text, column } of texts) {
    const lengths = listCellWords(text.data).map(({ length }) => length);
    columns[column] = Math.max(columns[column] ?? 0, ...lengths);
  }
  const limit = findLimit(Array.from(columns, (length) => length ?? 0));
  for (const { text } of texts) markWordsOf(text, limit);
}

/** Without those of formulas: a mark would end a formula, and what follows it there is its source. */
function listTexts(cell: Node): Text[] {
  const walker = cell.ownerDocument?.createTreeWalker(cell, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker?.nextNode()) texts.push(walker.currentNode as Text);
  return texts.filter((text) => !text.parentElement?.closest('math'));
}

/** The longest word for which every column has room. */
function findLimit(columns: readonly number[]): number {
  const room = LINE - CELL_EDGES * columns.length;
  const takes = (limit: number) => columns.reduce((sum, length) => sum + Math.min(length, limit), 0);
  let limit = Math.min(Math.max(...columns, 1), LINE);
  while (limit > 1 && takes(limit) > room) limit -= 1;
  return limit;
}

function markWordsOf(text: Text, limit: number): void {
  for (const { text: word, index, length, staysWhole } of [...listCellWords(text.data)].reverse()) {
    const isLong = length > limit && !staysWhole;
    if (!isLong && !GAP.test(word)) continue;
    const rest = text.splitText(index);
    rest.splitText(word.length);
    const mark = text.ownerDocument.createElement('span');
    mark.className = isLong ? 'export-long-word' : 'export-whole-word';
    rest.replaceWith(mark);
    mark.append(rest);
  }
}
