import { asBuffer } from '../../containers/bytes';
import { compoundFileOf } from '../../containers/compoundFile';
import { type ZipView, zipOf } from '../../containers/zip';
import { decodeBuffer } from '../../textUtils';
import type { Converted, WithBudget } from '../../types';
import { countDrawnPictures } from '../countDrawnPictures';
import { hiddenTables } from '../openDocument/hiddenTables';
import { readContent } from '../openDocument/readContent';
import { readSheets } from './readSheets';
import { repackSheets } from './repackSheets';
import { type Sheet, workbookToMarkdown } from './workbookToMarkdown';

/** The pictures and charts of a workbook. */
const DRAWN = /^(?:xl\/media\/|xl\/charts\/chart\d*\.xml$|Pictures\/|Object \d+\/content\.xml$)/;

export async function spreadsheetToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Converted> {
  const file = asBuffer(bytes);
  if (file.toString('latin1', 0, 2) !== 'PK') {
    const sheets = await readSheets(file, { type: 'buffer' });
    budget.skipped += countDrawnPictures((await compoundFileOf(file)).stream('Workbook') ?? Buffer.alloc(0));
    return { markdown: workbookToMarkdown(sheets) };
  }
  const zip = await zipOf(file);
  budget.skipped += Array.from(zip.sizes.keys()).filter((name) => DRAWN.test(name)).length;
  return { markdown: workbookToMarkdown(await readArchive(zip)) };
}

export async function csvToMarkdown(bytes: Uint8Array, ext: string): Promise<Converted> {
  const text = decodeBuffer(bytes);
  // The library guesses a format from the first characters ("<", "ID"); a blank row ahead leaves it no choice.
  // A line that names the separator has to stay the first.
  const source = text.startsWith('sep=') ? text : `""\n${text}`;
  const sheets = await readSheets(source, {
    type: 'string',
    raw: true,
    FS: ext === '.tsv' ? '\t' : undefined,
  });
  return { markdown: workbookToMarkdown(sheets) };
}

async function readArchive(zip: ZipView): Promise<Sheet[]> {
  // The library does not report the hidden sheets of an OpenDocument file.
  const isOpenXml = zip.has('xl/workbook.xml');
  const hidden = isOpenXml ? [] : await hiddenTables(await readContent(zip));
  // Among the empty cells are formulas without a result. OpenDocument has millions of them in a few bytes.
  const sheets = await readSheets(await repackSheets(zip), { type: 'buffer', sheetStubs: isOpenXml });
  return sheets.map((sheet) => (hidden.includes(sheet.name) ? { ...sheet, isHidden: true } : sheet));
}
