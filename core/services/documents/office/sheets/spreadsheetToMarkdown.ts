import { asBuffer } from '../../containers/bytes';
import { compoundFileOf } from '../../containers/compoundFile';
import { type ZipView, zipOf } from '../../containers/zip';
import { decodeBuffer } from '../../textUtils';
import type { Converted, WithBudget } from '../../types';
import { countDrawnPictures } from '../countDrawnPictures';
import { hiddenTables } from '../openDocument/hiddenTables';
import { readContent } from '../openDocument/readContent';
import { inCodePage } from './inCodePage';
import { readSheets } from './readSheets';
import { repackSheets } from './repackSheets';
import { type Sheet, workbookToMarkdown } from './workbookToMarkdown';

/** The pictures and charts of a workbook. */
const DRAWN = /^(?:xl\/media\/|xl\/charts\/chart\d*\.xml$|Pictures\/|Object \d+\/content\.xml$)/;

export async function spreadsheetToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Converted> {
  const file = asBuffer(bytes);
  if (file.toString('latin1', 0, 2) !== 'PK') {
    const container = await compoundFileOf(file);
    const workbook = container.stream('Workbook');
    const sheets = await readSheets(file, { type: 'buffer' });
    budget.skipped += countDrawnPictures(workbook ?? Buffer.alloc(0));
    // Some files hold both, and then the library reads the newer one.
    const older = workbook ? null : container.stream('Book');
    return { markdown: workbookToMarkdown(older ? inCodePage(sheets, older) : sheets) };
  }
  const zip = await zipOf(file);
  budget.skipped += Array.from(zip.sizes.keys()).filter((name) => DRAWN.test(name)).length;
  return { markdown: workbookToMarkdown(await readArchive(zip)) };
}

/** From the time before the archives, and from many accounting systems to this day. */
export async function xmlSheetsToMarkdown(bytes: Uint8Array): Promise<Converted> {
  const declared = /^[^<]*<\?xml[^<>]*\bencoding=["']([\w-]+)/.exec(
    asBuffer(bytes).toString('latin1', 0, 200),
  );
  const text = decodeBuffer(bytes, declared?.[1]);
  return { markdown: workbookToMarkdown(await readSheets(text, { type: 'string' })) };
}

/** Also lines parted by tabs that are called an Excel file: banks and shops export them so. */
export async function csvToMarkdown(bytes: Uint8Array, ext: string): Promise<Converted> {
  const text = decodeBuffer(bytes);
  // The library guesses a format from the first characters ("<", "ID"); a blank row ahead leaves it no choice.
  // A line that names the separator has to stay the first.
  const source = text.startsWith('sep=') ? text : `""\n${text}`;
  const sheets = await readSheets(source, {
    type: 'string',
    raw: true,
    FS: ext === '.csv' ? undefined : '\t',
  });
  const shown = sheets.map((sheet) => ({ ...sheet, rows: sheet.rows.map((row) => row.map(withoutFormula)) }));
  return { markdown: workbookToMarkdown(shown) };
}

/** As `="00123"`, a number keeps its zeros when a spreadsheet opens the file. */
function withoutFormula(text: string): string {
  return text.replace(/^="([^"]*)"$/, '$1');
}

async function readArchive(zip: ZipView): Promise<Sheet[]> {
  // The library does not report the hidden sheets of an OpenDocument file.
  const isOpenXml = zip.has('xl/workbook.xml');
  const hidden = isOpenXml ? [] : await hiddenTables(await readContent(zip));
  // Among the empty cells are formulas without a result. OpenDocument has millions of them in a few bytes.
  const sheets = await readSheets(await repackSheets(zip), { type: 'buffer', sheetStubs: isOpenXml });
  return sheets.map((sheet) => (hidden.includes(sheet.name) ? { ...sheet, isHidden: true } : sheet));
}
