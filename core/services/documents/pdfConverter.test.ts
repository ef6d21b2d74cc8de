/*
 * Runs whole conversions on small PDFs that are put together here as strings, and checks the
 * Markdown, the error or the number of skipped pictures. One builder repeats a line over many
 * pages, the other places text and form fields freely on a single page. Both number objects by
 * their position in an array, so the references written into them depend on that order.
 */
import { expect, it, vi } from 'vitest';
import { pdfToMarkdown } from './pdfConverter';
import { ImageBudget } from './textUtils';

// The first conversion loads the extractor.
vi.setConfig({ testTimeout: 60_000 });

const CHINESE_FONT = `<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UCS2-H
  /DescendantFonts [<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light
    /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 2 >>
    /FontDescriptor << /Type /FontDescriptor /FontName /STSong-Light /Flags 6 >> >>] >>`;

/** Pages of one line each, in a font that the file only names. */
function createPdf(text: string, { pages = 1, trailer = '' } = {}): Buffer {
  // The font's encoding takes two bytes for each character, the high one first, while Node writes
  // the low one first, hence the swap: 你 is U+4F60 and becomes 4f60.
  const content = `BT /F 10 Tf 20 100 Td <${Buffer.from(text, 'utf16le').swap16().toString('hex')}> Tj ET`;
  const kids = Array.from({ length: pages }, (_, index) => `${index + 5} 0 R`);
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages} /Kids [${kids.join(' ')}] /MediaBox [0 0 600 200] /Resources << /Font << /F 3 0 R >> >> >>`,
    CHINESE_FONT,
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    ...kids.map(() => '<< /Type /Page /Parent 2 0 R /Contents 4 0 R >>'),
  ];
  const body = objects.map((object, index) => `${index + 1} 0 obj\n${object}\nendobj\n`).join('');
  // No cross-reference table is written, so the extractor has to find the objects by itself.
  return Buffer.from(`%PDF-1.4\n${body}trailer\n<< /Root 1 0 R ${trailer} >>\n%%EOF`);
}

it('reads Chinese in a font that is not embedded, from the first 500 pages', async () => {
  const { markdown } = await pdfToMarkdown(createPdf('你好世界', { pages: 501 }), {
    budget: new ImageBudget(),
  });
  expect(markdown).toBe(`${'你好世界\n\n'.repeat(500)}> 共 501 页，只转换了前 500 页`);
});

/** An upright page with text at any place and turn, and the fields of a form. */
function createPage(texts: readonly string[], fields: readonly string[] = []): Buffer {
  const content = texts.map((text) => `BT /F 12 Tf ${text} Tj ET`).join('\n');
  // Five objects come before the fields. The form and the page's annotations share these
  // references; the converter asks for the annotations.
  const references = fields.map((_field, index) => `${index + 6} 0 R`).join(' ');
  const objects = [
    `<< /Type /Catalog /Pages 2 0 R /AcroForm << /Fields [${references}] >> >>`,
    '<< /Type /Pages /Count 1 /Kids [3 0 R] >>',
    `<< /Type /Page /Parent 2 0 R /Contents 4 0 R /MediaBox [0 0 600 600] /Resources << /Font << /F 5 0 R >> >>
      /Annots [${references}] >>`,
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    ...fields.map((field) => `<< /Type /Annot /Subtype /Widget /F 4 ${field} >>`),
  ];
  const body = objects.map((object, index) => `${index + 1} 0 obj\n${object}\nendobj\n`).join('');
  return Buffer.from(`%PDF-1.4\n${body}trailer\n<< /Root 1 0 R >>\n%%EOF`);
}

it('puts the answers of a form behind their questions', async () => {
  const page = createPage(
    ['50 300 Td (Application by:)', '300 300 Td (Town:)', '50 200 Td (Signed)'],
    [
      '/FT /Tx /T (a) /V (Ann) /Rect [120 296 280 314]',
      '/FT /Ch /Ff 131072 /T (b) /Opt [[(1) (Paris)] [(2) (Rome)]] /V (2) /Rect [340 296 500 314]',
      '/FT /Tx /Ff 8192 /T (c) /V (secret) /Rect [50 100 280 114]',
    ],
  );
  // The choice stores (2), but its pair of options shows Rome. The value of the third field must
  // not appear.
  expect((await pdfToMarkdown(page, { budget: new ImageBudget() })).markdown).toBe(
    'Application by: Ann Town: Rome\n\nSigned',
  );
});

// Turned by 90 degrees, (100, 50) and (100, 300) become (50, -100) and (300, -100); by 270, (100,
// 500) and (100, 250) become (-500, 100) and (-250, 100). Either way both texts share one y, and
// the first lies to the left.
it.each([
  ['up', '0 1 -1 0 100 50', '0 1 -1 0 100 300'],
  ['down', '0 -1 1 0 100 500', '0 -1 1 0 100 250'],
])('keeps the words of a line together that runs %s', async (_way, first, second) => {
  const page = createPage([`${first} Tm (The first words)`, `${second} Tm (and the second)`]);
  expect((await pdfToMarkdown(page, { budget: new ImageBudget() })).markdown).toBe(
    'The first words and the second',
  );
});

it('reads a text once that is drawn twice to look bold', async () => {
  const page = createPage(['50 300 Td (The date of your payment)', '50.3 300 Td (The date of your payment)']);
  expect((await pdfToMarkdown(page, { budget: new ImageBudget() })).markdown).toBe(
    'The date of your payment',
  );
});

it('keeps powers, and the marks of notes in their line', async () => {
  // The small digits are alike in size and height, so these can't tell a power, as after 10 or km,
  // from the mark of a note.
  const page = createPage([
    '50 300 Td (About 10)',
    '/F 7 Tf 99 304 Td (5)',
    '105 300 Td (people live here)',
    '/F 7 Tf 183 304 Td (1)',
    '50 286 Td (on 4 km)',
    '/F 7 Tf 92 290 Td (2)',
    '97 286 Td ( of land.)',
  ]);
  expect((await pdfToMarkdown(page, { budget: new ImageBudget() })).markdown).toBe(
    'About 10^5 people live here1 on 4 km^2 of land.',
  );
});

const KEY = `<${'ab'.repeat(32)}>`;
const LOCK = `/ID [${KEY} ${KEY}] /Encrypt << /Filter /Standard /V 1 /R 2 /P -4 /O ${KEY} /U ${KEY} >>`;

// One character on each of two pages falls short of the 20 required. The locked file has just one,
// so its refusal must come before that count. Sixty bytes reach past the catalog, but not to a
// trailer.
it.each([
  ['这个 PDF 没有可提取的文字（可能是扫描件或图片）', createPdf('一', { pages: 2 })],
  ['PDF 有密码保护，无法读取', createPdf('一', { trailer: LOCK })],
  ['PDF 解析失败：Invalid PDF structure', createPdf('一').subarray(0, 60)],
])('says %s', async (message, bytes) => {
  await expect(pdfToMarkdown(bytes, { budget: new ImageBudget() })).rejects.toThrow(message);
});

it('counts the pictures that it leaves out, each with its mask once', async () => {
  const pictures = `/Mine << /A << /Subtype /Image /SMask 8 0 R >> /B << /Subtype/Image >> /C << /Subtype /Image >> >>`;
  const budget = new ImageBudget();
  // Five pages of four characters reach exactly the 20 required; with four pages, the conversion
  // would throw before it counts pictures.
  await pdfToMarkdown(createPdf('你好世界', { pages: 5, trailer: pictures }), { budget });
  // Three images, less the one that serves as a mask, leave two.
  expect(budget.skipped).toBe(2);
});
