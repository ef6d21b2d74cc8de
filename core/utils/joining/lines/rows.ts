import { mapStates, type States } from '../states';
import { takeChange } from '../takeChange';
import { type JoinedWords, joinCell } from './joinCell';
import { compareWords, findWords } from './likeness';

const ROW = /^\|.*(?<!\\)\|\s*$/s;
const RULER = /^:?-+:?$/;

/** Nothing for what is no row of a table. */
export function readCells(words: string): readonly string[] | undefined {
  if (!ROW.test(words)) return undefined;
  return words
    .trimEnd()
    .slice(1, -1)
    .split(/(?<!\\)\|/)
    .map((cell) => cell.trim());
}

export function writeRow(cells: readonly string[]): string {
  return `| ${cells.join(' | ')} |`;
}

export function isRuler(cells: readonly string[]): boolean {
  return cells.every((cell) => RULER.test(cell));
}

/** Joins two changes of a row cell by cell. Nothing for what is no row, has other columns, or has been replaced by another row. */
export function joinRows(rows: States<string>): JoinedWords | undefined {
  const { base, earlier, later } = mapStates(rows, readCells);
  if (!base || !earlier || !later || [earlier, later].some(({ length }) => length !== base.length))
    return undefined;
  const cells = later.map((cell, column) => {
    const states = { base: base[column], earlier: earlier[column] ?? '', later: cell };
    // Two rulers in one cell would be none.
    return RULER.test(cell)
      ? { text: takeChange(states) ?? '', isContested: false }
      : joinCell(states, '<br>');
  });
  const isContested = cells.some((cell) => cell.isContested);
  const isSameRow = (own: readonly string[]) =>
    own.some((cell, column) => cell && cell === base[column]) ||
    compareWords(findWords(base.join(' ')), findWords(own.join(' '))) > 0.5;
  if (isContested && !(isSameRow(earlier) && isSameRow(later))) return undefined;
  return { words: [writeRow(cells.map(({ text }) => text))], isContested };
}
