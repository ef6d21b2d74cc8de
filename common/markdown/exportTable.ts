import { layOutCells } from './layOutCells';
import { escapeInline } from './plainText';
import { rowsToMarkdownTable } from './rowsToMarkdownTable';
import type { TableCell, TableRows } from './tableBlocks';
import { FORMULA_TAG, runHtml, type TextRun } from './tableBlocksFormats';
import { tableHtml } from './tableBlocksToHtml';

/** A picture or something of the program's own, which gets another address in an export. In HTML nobody would find it. */
const OWN = /!\[|\]\(<?(?:app:|images\/|audio\/|attachments\/)/;

/** A table with merged cells for other programs: as HTML, or as Markdown without its merges where its links would break. */
export function exportTable(rows: TableRows): string {
  const hasOwn = rows.flat().some(({ runs }) => runs?.some(({ link = '' }) => OWN.test(link)));
  if (!hasOwn) return tableHtml(rows);
  const written = rows.map((cells) => cells.map((cell) => ({ ...cell, text: writeCell(cell) })));
  return rowsToMarkdownTable(layOutCells(written));
}

function writeCell({ text, runs = [{ text }] }: TableCell): string {
  return runs.map(writeRun).join('').replaceAll('\n', '<br>');
}

function writeRun({ text, tags = '', link }: TextRun): string {
  const isFormula = tags.includes(FORMULA_TAG);
  const words = link ?? (isFormula ? text : escapeInline(text).replaceAll('[\\[', '[['));
  return runHtml({ text: '\0', tags: tags.replace(FORMULA_TAG, '') }).replace('\0', () => words);
}
