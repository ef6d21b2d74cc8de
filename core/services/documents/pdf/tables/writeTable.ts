import { plainTextTable } from '../../textUtils';
import { CJK } from '../textPiece';
import type { Cell, Table } from './rows';

export function writeTable({ rows }: Table): string {
  return plainTextTable(rows.map((row) => row.map(joinLines)));
}

/** A word that is parted at the end of a line. Cells are narrow, and names like "e-mail" and "check-in" break in them, too. */
const PARTED = /(?:^|[\s(’])\p{L}{2,}-\n\p{Ll}{3,}[,.;:)]?(?:\s|$)/u;

function joinLines(cell: Cell): string {
  return cell.reduce((text, line) => {
    if (PARTED.test(`${text}\n${line.text}`)) return text.slice(0, -1) + line.text;
    const isJoined =
      text === '' || /[\p{L}\d]-$/u.test(text) || CJK.test(text.slice(-1) + line.text.charAt(0));
    return isJoined ? text + line.text : `${text} ${line.text}`;
  }, '');
}
