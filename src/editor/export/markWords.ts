/** In letters: what stands side by side on a page, and what the edges of a cell take of it. */
const LINE = 74;
const CELL_EDGES = 3;

/** Chinese text can be broken anywhere. */
const WORD = /[^\s\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u303f\uff00-\uffef]+/gu;

/** Marks the words of a table that may be broken, because its columns have no room for them, and those that stay whole. */
export function markWords(table: HTMLTableElement): void {
  const texts = [...table.querySelectorAll<HTMLTableCellElement>('th, td')].flatMap((cell) =>
    listTexts(cell).map((text) => ({ text, column: cell.cellIndex })),
  );
  const columns: number[] = [];
  for (const { text, column } of texts) {
    const lengths = (text.data.match(WORD) ?? []).map((word) => word.length);
    columns[column] = Math.max(columns[column] ?? 0, ...lengths);
  }
  const limit = findLimit(Array.from(columns, (length) => length ?? 0));
  for (const { text } of texts) markWordsOf(text, limit);
}

function listTexts(cell: Node): Text[] {
  const walker = cell.ownerDocument?.createTreeWalker(cell, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker?.nextNode()) texts.push(walker.currentNode as Text);
  return texts;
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
  for (const { 0: word, index } of [...text.data.matchAll(WORD)].reverse()) {
    const isLong = word.length > limit;
    // Browsers break after a hyphen, also within a date.
    if (!isLong && !word.includes('-')) continue;
    const rest = text.splitText(index);
    rest.splitText(word.length);
    const mark = text.ownerDocument.createElement('span');
    mark.className = isLong ? 'export-long-word' : 'export-whole-word';
    rest.replaceWith(mark);
    mark.append(rest);
  }
}
