import { plainTextTable } from '../../textUtils';
import { CJK } from '../textPiece';
import type { Cell, Table } from './rows';

export function writeTable({ rows }: Table): string {
  return plainTextTable(rows.map((row) => row.map(joinLines)));
}

/** Cells are narrow, and names like "e-mail" break in them: unlike in a paragraph, the hyphen at the end of a line stays. */
function joinLines(cell: Cell): string {
  return cell.reduce((text, line) => {
    const isJoined =
      text === '' || /[\p{L}\d]-$/u.test(text) || CJK.test(text.slice(-1) + line.text.charAt(0));
    return isJoined ? text + line.text : `${text} ${line.text}`;
  }, '');
}
