/*
 * Checks the whole way from the bytes of a spreadsheet to its Markdown, for workbooks in their
 * older and newer formats and for text with separators. A workbook is built with the library or
 * taken from a fixture, then converted in memory and compared with the expected table. What the
 * library can't write itself is patched into the finished bytes or into the XML of the archive.
 * Patches in the older binary files must keep the length of what they replace, or every record
 * behind them would move. The first filled row becomes the head of a table.
 */
import { CFB, utils, write } from '@e965/xlsx';
import { expect, it } from 'vitest';
import { documentFixture } from '../../../../../tests/support/officeFiles';
import { ImageBudget } from '../../textUtils';
import { csvToMarkdown, spreadsheetToMarkdown } from './spreadsheetToMarkdown';
import { workbookToMarkdown } from './workbookToMarkdown';

const csv = async (text: string | Buffer, ext = '.csv') =>
  (await csvToMarkdown(Buffer.from(text), ext)).markdown;

// Cells have to come out as they were typed: `001` keeps its zeros and `1/2` doesn't become a
// date. With `sep=;` the comma stays within its cell, and the line itself isn't shown. The bytes
// given as hex are no valid UTF-8, so the encoding has to be detected.
it.each([
  ['001,1/2', '.csv', '| 001 | 1/2 |'],
  ['0.1900,.1900', '.csv', '| 0.1900 | .1900 |'],
  ['<a>,b', '.csv', '| \\<a> | b |'],
  ['ID;Name', '.csv', '| ID | Name |'],
  ['sep=;\na,b;c', '.csv', '| a,b | c |'],
  ['"a,""b""\nc",=1+1', '.csv', '| a,"b"<br>c | =1+1 |'],
  ['="00123","=""0"""', '.csv', '| 00123 | 0 |'],
  ['a,b,c\td', '.tsv', '| a,b,c | d |'],
  [Buffer.from('d6d02ccec4', 'hex'), '.csv', '| 中 | 文 |'],
])('reads the line %j of a %s file', async (text, ext, row) => {
  // The only line of each text is the head of the table, so the rule for two columns follows it.
  expect(await csv(text, ext)).toBe(`${row}\n| --- | --- |`);
});

// Each number is followed by a row that holds just a space. Had blank rows counted, the note would
// name 12000 rows and the table would end at 2500.
it('neither shows nor counts blank rows', async () => {
  const markdown = await csv(Array.from({ length: 6000 }, (_, row) => `${row + 1}\n \n`).join(''));
  expect(markdown.slice(-60)).toMatch(/\| 4999 \|\n\| 5000 \|\n\n> 共 6000 行，只显示前 5000 行$/);
});

// Each sheet has 3000 rows of 40 cells. The first takes 120,000 of the 200,000 cells, the second
// gets 80,000 / 40 = 2000 rows, and the third still shows one row although nothing is left.
it('shares the cells among the sheets and leaves each a row', () => {
  const rows = Array.from({ length: 3000 }, () => Array.from({ length: 40 }, () => 'x'));
  const sheets = ['a', 'b', 'c'].map((name) => ({ name, isHidden: false, rows, rowCount: rows.length }));
  expect(workbookToMarkdown(sheets).match(/^[#>].*/gm)).toEqual([
    '## a',
    '## b',
    '> 共 3000 行，只显示前 2000 行',
    '## c',
    '> 共 3000 行，只显示前 1 行',
  ]);
});

it.each([
  ['\xa8\x03', '| 中文 | 3文 |'],
  // A page that is nowhere described.
  ['\x6f\x01', '| ÖÐÎÄ | 3ÎÄ |'],
])('reads texts and formats of Excel 95 in their code page', async (page, expected) => {
  const book = utils.book_new();
  const cells = [['abcd', { t: 'n', v: 3, z: '0"cd"' }]];
  utils.book_append_sheet(book, utils.aoa_to_sheet(cells), 'a');
  const latin: Buffer = write(book, { type: 'buffer', bookType: 'biff5' });
  // The last two bytes of the record are the page in little-endian order: `\xe4\x04` is 1252,
  // `\xa8\x03` is 0x03a8 = 936 and `\x6f\x01` is 0x016f = 367. For the last, `inCodePage` falls
  // back to windows-1252.
  const named = latin.toString('latin1').replace('B\0\x02\0\xe4\x04', `B\0\x02\0${page}`);
  // Two letters give way to two bytes, so the lengths stored in the records stay right. The `cd`
  // in the number format is replaced as well, which tests that formatted numbers are decoded too.
  const file = Buffer.from(named.replaceAll('ab', '\xd6\xd0').replaceAll('cd', '\xce\xc4'), 'latin1');
  const { markdown } = await spreadsheetToMarkdown(file, { budget: new ImageBudget() });
  expect(markdown).toContain(expected);
});

// A comment follows its cell on a new line, which the table writes as `<br>`. `T` marks the second
// as part of a thread, so `readComment` has to restore its UTF-8 letters and its angle brackets.
it('keeps comments in their cell', async () => {
  const book = utils.book_new();
  const cells = [
    { t: 's', v: 'a', c: [{ a: 'x', t: 'b' }] },
    { t: 's', v: 'c', c: [{ a: 'x', t: '见 <丁>', T: true }] },
  ];
  utils.book_append_sheet(book, utils.aoa_to_sheet([cells]), 'a');
  const file = write(book, { type: 'buffer', bookType: 'xlsx' });
  const { markdown } = await spreadsheetToMarkdown(file, { budget: new ImageBudget() });
  expect(markdown).toBe('| a<br>批注：b | c<br>批注：见 \\<丁> |\n| --- | --- |');
});

it('writes the whole year of a date in the standard formats', async () => {
  const dates = ['m/d/yy', 'm/d/yy h:mm'].map((z) => ({ t: 'n', v: 9788.25, z }));
  const book = utils.book_new();
  utils.book_append_sheet(book, utils.aoa_to_sheet([dates]), 'a');
  // The two types take different branches: the xlsx is an archive and goes through `repackSheets`,
  // while the xls is handed to the library as it is.
  for (const bookType of ['xlsx', 'xls'] as const) {
    const { markdown } = await spreadsheetToMarkdown(write(book, { type: 'buffer', bookType }), {
      budget: new ImageBudget(),
    });
    expect(markdown).toContain('| 1926-10-18 | 1926-10-18 6:00 |');
  }
});

// A comma behind the digits divides by a thousand, and the escaped point is only a sign between
// digits: 12000 becomes 12 and shows as `1.2万`. In the same way 123456 becomes 123 and shows as
// `12.3万`. A time of 0.6 is 14:24, thus `下午2时24分`.
it('shows weekdays and amounts as tables of East Asia and Europe have them', async () => {
  const cells = [
    [45357, '[$-804]aaaa;@', '星期三'],
    [45357, 'aaa', '三'],
    [45357, 'yyyy/m/d aaaa', '2024/3/6 星期三'],
    [45357, '[$-804]dddd', '星期三'],
    [1234, '[DBNum2][$-804]General"元整"', '1234元整'],
    [12000, '0\\.0,"万"', '1.2万'],
    [12000, '0!.0,"万"', '1.2万'],
    [3000, '[>=10000]0!.0,"万";0', '3000'],
    [123456, '[>=10000]0!.0,"万";0', '12.3万'],
    [1234.5, 'General"元"', '1234.5元'],
    [0.6, '上午/下午h"时"mm"分"', '下午2时24分'],
    [12345.678, '¥#,##0.00', '¥12,345.68'],
    [1234.5, '_-* #,##0.00_€', '1,234.50'],
    [1234.5, '#,##0.00 [$€-407]', '1,234.50 €'],
    [45366, 'yyyy/m/d', '2024/3/15'],
    [6_901_234_567_892, 'General', '6901234567892'],
    [6_901_234_567_892, '0.00E+00', '6.90E+12'],
  ] as const;
  const book = utils.book_new();
  utils.book_append_sheet(book, utils.aoa_to_sheet([cells.map(([v, z]) => ({ t: 'n', v, z }))]), 'a');
  for (const bookType of ['xlsx', 'xls'] as const) {
    const { markdown } = await spreadsheetToMarkdown(write(book, { type: 'buffer', bookType }), {
      budget: new ImageBudget(),
    });
    // All cells stand in one row, so the first line of the Markdown holds every result.
    expect(markdown.split('\n')[0]).toBe(`| ${cells.map(([, , shown]) => shown).join(' | ')} |`);
  }
});

it('shows a time alone where its cell is set to show a date', async () => {
  const formats = ['m/d/yy', 'yyyy-mm-dd', 'yyyy"年"m"月"d"日" h:mm', 'm"月"d"日"', 'h:mm AM/PM', '0.0000'];
  // The values are 8:30:00, 23:58:33 and 4:33:36; seconds are shown only where they aren't zero.
  // As `0.0000`, the last reads `0.1900`, which contains the year that `NO_DAY` looks for, and
  // still has to stay a number.
  const rows = [8.5 / 24, 86_313 / 86_400, 0.19].map((v) => formats.map((z) => ({ t: 'n', v, z })));
  const book = utils.book_new();
  utils.book_append_sheet(book, utils.aoa_to_sheet(rows), 'a');
  for (const bookType of ['xlsx', 'xls'] as const) {
    const { markdown } = await spreadsheetToMarkdown(write(book, { type: 'buffer', bookType }), {
      budget: new ImageBudget(),
    });
    expect(markdown.split('\n')).toEqual([
      `| ${'8:30 | '.repeat(4)}8:30 AM | 0.3542 |`,
      `|${' --- |'.repeat(6)}`,
      `| ${'23:58:33 | '.repeat(4)}11:58 PM | 0.9990 |`,
      `| ${'4:33:36 | '.repeat(4)}4:33 AM | 0.1900 |`,
    ]);
  }
});

it.each([
  ['<c r="B3"><f>SUM(B1:B2)</f><v/></c>', /\n\| +\| =SUM\(B1:B2\) \|$/],
  ['<c r="B3" t="e"><f>SUM(B1:B2)</f></c>', /\n\| +\| =SUM\(B1:B2\) \|$/],
  ['<c r="B3" t="str"><f>IF(B1="","",1)</f><v></v></c>', /^\| a \| 1 \|\n[| -]+$/],
  [
    '<c r="B3" t="str"><f>_xlfn.DISPIMG("ID_4B96",1)</f><v>=DISPIMG("ID_4B96",1)</v></c>',
    /\n\| +\| ［图片］ \|$/,
  ],
  ['<c r="B3" t="e" vm="1"><v>#VALUE!</v></c>', /\n\| +\| ［图片］ \|$/],
  ['<c r="B3" t="e"><v>#VALUE!</v></c>', /\n\| +\| #VALUE! \|$/],
])('shows a formula only where its result is not stored, and marks a picture: %s', async (cell, expected) => {
  const book = utils.book_new();
  utils.book_append_sheet(book, utils.aoa_to_sheet([['a', 1]]), 'a');
  const archive = CFB.read(write(book, { type: 'buffer' }), { type: 'buffer' });
  const entry = CFB.find(archive, '/xl/worksheets/sheet1.xml');
  const total = `<row r="3">${cell}</row></sheetData>`;
  // The new row leaves column A empty, hence the blank first cell in the patterns. In the third
  // case the stored result is an empty text, which counts as a result, so the row is blank and
  // only the head remains. Of the two `#VALUE!` errors, just the one with `vm` is a picture.
  entry.content = Buffer.from(entry.content.toString().replace('</sheetData>', total));
  const { markdown } = await spreadsheetToMarkdown(CFB.write(archive, { type: 'buffer', fileType: 'zip' }), {
    budget: new ImageBudget(),
  });
  expect(markdown).toMatch(expected);
});

it.each([
  [31, 45356, '2024-03-05'],
  [57, 45356, '2024-03-05'],
  [58, 45356, '2024-03-05'],
  [32, 8.5 / 24, '8:30:00'],
])('writes the whole date and the time in the Chinese format %d', async (format, v, expected) => {
  const book = utils.book_new();
  utils.book_append_sheet(book, utils.aoa_to_sheet([[{ t: 'n', v, z: '0.0000' }, '3/5/24']]), 'a');
  const archive = CFB.read(write(book, { type: 'buffer' }), { type: 'buffer' });
  const styles = CFB.find(archive, '/xl/styles.xml');
  // Passes over General, which has the number 0, and changes the first format whose number has at
  // least two digits, the one made for `0.0000`.
  styles.content = Buffer.from(styles.content.toString().replace(/(<xf numFmtId=")[1-9]\d+/, `$1${format}`));
  const xlsx = CFB.write(archive, { type: 'buffer', fileType: 'zip' });

  const xls = write(book, { type: 'buffer', bookType: 'xls' });
  // [MS-XLS] XF: behind the record's type, its length and the font comes the number of the format.
  const record = Buffer.from('e0001400', 'hex');
  for (let at = xls.indexOf(record); at >= 0; at = xls.indexOf(record, at + 1)) {
    // General is left alone here too, so the text `3/5/24` in the second cell isn't touched.
    if (xls.readUInt16LE(at + 6) > 0) xls.writeUInt16LE(format, at + 6);
  }
  // In this order: from the newer file, the library would remember the format.
  for (const file of [xls, xlsx]) {
    const { markdown } = await spreadsheetToMarkdown(file, { budget: new ImageBudget() });
    expect(markdown).toContain(`| ${expected} | 3/5/24 |`);
  }
});

it('reads a workbook with a formula that the library cannot write', async () => {
  const book = utils.book_new();
  utils.book_append_sheet(book, utils.aoa_to_sheet([[1.5, 2.5]]), 'a');
  const xls = write(book, { type: 'buffer', bookType: 'xls' });
  // [MS-XLS] Formula: as long as both numbers, with the result of the first. It names the heading of a column.
  const start = xls.indexOf(Buffer.from('03020e00', 'hex'));
  // A number takes 4 bytes of head and 14 of contents, so two take 36. The contents of the first,
  // with its place, format and value, and 18 further bytes make 32, the 0x20 in the new head. With
  // that head it is 36 again.
  const formula = `${xls.toString('hex', start + 4, start + 18)}0000000000000a00180700000000171e0100`;
  Buffer.from(`06002000${formula}`, 'hex').copy(xls, start);
  const { markdown } = await spreadsheetToMarkdown(xls, { budget: new ImageBudget() });
  // The formula lies over both numbers, so 2.5 is gone and only the stored result of the first
  // cell is left.
  expect(markdown).toBe('| 1.5 |\n| --- |');
});

const STYLE =
  '<style:style style:name="up" style:family="text"><style:text-properties style:text-position="super 58%"/></style:style>';

it.each([
  [
    'workbook.xlsx',
    '/xl/sharedStrings.xml',
    /<t [^>]*>编号[^<]*<\/t>/,
    '<r><t>km</t></r><r><rPr><sz val="8"/><vertAlign val="superscript"/></rPr><t>2</t></r>',
  ],
  ['workbook.ods', '/content.xml', /编号[^<]*/, 'km<text:span text:style-name="up">2</text:span>'],
])('keeps the powers of %s', async (name, entryName, header, power) => {
  const archive = CFB.read(documentFixture(name), { type: 'buffer' });
  const entry = CFB.find(archive, entryName);
  const xml = entry.content.toString().replace(header, power);
  // Only the OpenDocument file has this closing tag, and `$&` puts it back behind the style. In
  // the xlsx nothing matches, as its raised run carries its own look. In both, the raised 2
  // follows other text, since at the beginning of a cell it would be taken for a note.
  entry.content = Buffer.from(xml.replace('</office:automatic-styles>', `${STYLE}$&`));
  const { markdown } = await spreadsheetToMarkdown(CFB.write(archive, { type: 'buffer', fileType: 'zip' }), {
    budget: new ImageBudget(),
  });
  expect(markdown).toContain('| km^2 |');
});

it('refuses a workbook that has only empty and hidden sheets', async () => {
  const book = utils.book_new();
  utils.book_append_sheet(book, utils.aoa_to_sheet([]), 'empty');
  utils.book_append_sheet(book, utils.aoa_to_sheet([['secret']]), 'very hidden');
  // Sheet 1 is the second one, and 2 hides it so that Excel's menu doesn't offer it. With no table
  // to show, the conversion fails before any note on hidden sheets is written.
  utils.book_set_sheet_visibility(book, 1, 2);
  await expect(
    spreadsheetToMarkdown(write(book, { type: 'buffer' }), { budget: new ImageBudget() }),
  ).rejects.toThrow('表格里没有内容');
  await expect(csv('')).rejects.toThrow('表格里没有内容');
});
