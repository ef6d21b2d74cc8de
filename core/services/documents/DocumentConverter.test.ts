/*
 * Runs `convertDocument` on fixtures and hand-made files and checks the Markdown, titles and
 * labels, or the message of the refusal. Names and contents often disagree on purpose, since the
 * content picks the converter and the extension picks the type and label. The last test compares
 * the list of document extensions with the one by which the program opens files.
 */
import { expect, it, vi } from 'vitest';
import { compoundFileWith, documentFixture, zipWith } from '../../../tests/support/officeFiles';
import { FILE_TYPES } from '../externalFiles/fileTypes';
import { DOCUMENT_EXTENSIONS } from '.';
import { convertDocument } from './DocumentConverter';

// The first document of a format loads its libraries.
vi.setConfig({ testTimeout: 60_000 });

/**
 * The byte order mark, the space and the comment stand before the first tag, so the format must be
 * recognised behind them.
 */
const PAGE = Buffer.from('\ufeff <!-- saved --><HTML><title> 题 </title><p>文');
/**
 * The tags are balanced, 20,000 levels deep: it is the nesting alone that makes a reader fail.
 */
const ENDLESS = `${'<a>'.repeat(20_000)}${'</a>'.repeat(20_000)}`;
const DAMAGED = '文件解析失败，文件可能过大或已损坏';

// A name such as `.pdf` has no extension for `path.extname`, so that row's type comes from the
// kind: `ole-word` loses its prefix and becomes `word`, with the general label. The `.wps` row
// ends in two bytes behind the archive, which must be cut off before it is opened.
it.each([
  ['a.HTM', PAGE, { sourceType: 'html', sourceLabel: '网页', title: '题', markdown: '文' }],
  ['a.doc', PAGE, { sourceType: 'doc', sourceLabel: 'Word 97-2003 文档', title: '', markdown: '文' }],
  ['a.mht', PAGE, { sourceType: 'mht', title: '题' }],
  [
    'a.xls',
    Buffer.from('<!-- 报表 -->\n<table><tr><td>甲<td>乙</table>'),
    { markdown: '| 甲 | 乙 |\n| --- | --- |' },
  ],
  [
    'a.wps',
    Buffer.concat([documentFixture('report.docx'), Buffer.from('\r\n')]),
    { sourceLabel: 'WPS 文字', title: '' },
  ],
  ['.pdf', documentFixture('report.doc'), { sourceType: 'word', sourceLabel: '文档' }],
  [
    'a',
    Buffer.concat([Buffer.from('junk\n'), documentFixture('report.pdf')]),
    { sourceLabel: 'PDF', title: '' },
  ],
  ['a.csv', Buffer.from('List<T>,a\\*'), { markdown: '| List\\<T> | a\\\\\\* |\n| --- | --- |' }],
  [
    'a.xls',
    Buffer.from(
      '<?xml version="1.0"?><Workbook xmlns="urn:schemas-microsoft-com:office:spreadsheet" xmlns:ss="urn:schemas-microsoft-com:office:spreadsheet"><Worksheet ss:Name="a"><Table><Row><Cell><Data ss:Type="String">科目</Data></Cell><Cell><Data ss:Type="Number">0.5</Data></Cell></Row></Table></Worksheet></Workbook>',
    ),
    { sourceLabel: 'Excel 97-2003 表格', markdown: '| 科目 | 0.5 |\n| --- | --- |' },
  ],
  // "中", a tab, and "文,a" in GBK.
  ['a.xls', Buffer.from('d6d009cec42c610d0a', 'hex'), { markdown: '| 中 | 文,a |\n| --- | --- |' }],
  ['a.xls', Buffer.from('\ufeff中\t文\n', 'utf16le'), { markdown: '| 中 | 文 |\n| --- | --- |' }],
  ['a.tsv', Buffer.from('a\tb'), { markdown: '| a | b |\n| --- | --- |' }],
])('reads %s by its content and calls it by its extension', async (name, buffer, result) => {
  expect(await convertDocument({ name, buffer })).toMatchObject(result);
});

// The row with `/Embedded/WordDocument` has the right stream at the wrong depth: an embedded
// document must not make the whole file count as a Word one.
it.each([
  ['a.txt', Buffer.from('a,b'), '无法识别文件格式'],
  ['a.docx', Buffer.alloc(0), '无法识别文件格式'],
  ['a.xls', Buffer.from('a\tb\n\0'), '无法识别文件格式'],
  ['a.html', Buffer.from('<p> </p>'), '文件里没有可显示的内容'],
  ['a.docx', documentFixture('report.docx').subarray(0, 2000), DAMAGED],
  ['a.docx', documentFixture('report.docx').fill(0xff, 100, 4000), DAMAGED],
  ['a.doc', documentFixture('report.doc').subarray(0, 100), DAMAGED],
  ['a.odt', zipWith({ mimetype: 'opendocument.text', 'content.xml': ENDLESS }), DAMAGED],
  ['a.odt', zipWith({ mimetype: 'other' }), '无法识别这个压缩格式的文档'],
  ['a.docx', compoundFileWith({ '/EncryptedPackage': 'x' }), '文档已加密，请先在 Office / WPS 中取消密码'],
  [
    'a.doc',
    compoundFileWith({ WordDocument: Buffer.from('dca565000000000000000000', 'hex') }),
    '不支持 Word 95 及更早的文档，请先另存为较新的格式',
  ],
  ['a.doc', compoundFileWith({ '/Embedded/WordDocument': 'x' }), '无法识别这个 Office 二进制文档'],
])('refuses a %s (%#)', async (name, buffer, message) => {
  await expect(convertDocument({ name, buffer })).rejects.toThrow(message);
});

it.each([
  ['a page', (page: string) => page],
  [
    'a web archive',
    (page: string) =>
      `Date: x\nMIME-Version: 1.0\nContent-Type: multipart/related; boundary="B"\n\n--B\nContent-Type: text/html; charset=utf-8\n\n${page}\n--B--`,
  ],
])('reads all of %s that is called a Word file', async (_what, wrap) => {
  // Long enough to pass for an article, so the table before it and the signature after it could be
  // lost if the article alone were kept.
  const prose =
    '<p>各部门密切配合，按计划完成了需求调研、方案设计、系统开发与试运行，总体进展顺利。</p>'.repeat(20);
  const page = `<html><table><tr><td>编号<td>17</table><div>${prose}</div><div class="footer">签字：李四</div></html>`;
  for (const name of ['a.doc', 'a.docx']) {
    const { markdown } = await convertDocument({ name, buffer: Buffer.from(wrap(page)) });
    // Anchored at both ends, with `s` so that the dots cross line breaks: nothing may go missing
    // before or after.
    expect(markdown).toMatch(/^\| 编号 \| 17 \|.*签字：李四$/s);
  }
});

it('reads the article of a page that the browser saved', async () => {
  const { title, markdown } = await convertDocument({
    name: 'page.mht',
    buffer: documentFixture('page.mht'),
  });
  expect(title).toBe('山间茶园 Tea garden');
  expect(markdown).toMatch(/^清明前后.*!\[产量\]\(data:image\/png;base64,iVBOR.*\n## 制作 Making\n/s);
  expect(markdown).toContain('2. 杀青\n3. 辉锅\n\n| 等级 | Price |\n| --- | --- |\n| 明前 | 800 |');
  expect(markdown).not.toMatch(/首页|版权/);
});

it.each([
  ['report.rtf', ['今年是“丰收”的一年——四十户邻居', 'the café next door', '\n\n番茄    120 kg']],
  [
    'report.pdf',
    [
      '# 社区花园年报 Garden Report\n\n',
      '\n\n今年是“丰收”的一年——四十户邻居',
      'the watering, and the café',
      '\n\n## 工作 Tasks\n\n',
    ],
  ],
])('reads the %s of a word processor', async (name, passages) => {
  const { markdown } = await convertDocument({ name, buffer: documentFixture(name) });
  for (const passage of passages) expect(markdown).toContain(passage);
});

it('knows every extension that the program opens as a document', () => {
  const opened = FILE_TYPES.flatMap(({ format, extensions }) => (format === 'document' ? extensions : []));
  // Sorted copies, since the order is free; an extension missing on either side fails.
  expect(DOCUMENT_EXTENSIONS.toSorted()).toEqual(opened.toSorted());
});
