/*
 * Checks the text helpers through their index: the image budget, decoding, escaping of plain text,
 * tables, and page headers. Most cases are rows of input and expected output, and several pin down
 * where two rules meet, so a changed order of checks in a helper shows up here.
 */
import { expect, it } from 'vitest';
import {
  decodeBuffer,
  ImageBudget,
  MAX_IMAGE_BYTES,
  markdownTable,
  mimeOfName,
  PAGE_SIGN,
  textToMarkdown,
  withMargins,
} from '.';

it('inlines images up to the limit for each and for all', () => {
  const budget = new ImageBudget();
  const fits = (size: number) => budget.dataUrl(new Uint8Array(size), 'image/png') !== null;
  // The bytes are a view into a larger buffer, and only 2 and 3 may be encoded, not the 0 and 1
  // before them.
  expect(budget.dataUrl(Uint8Array.of(0, 1, 2, 3).subarray(2), mimeOfName('a.b/C.JPG'))).toBe(
    'data:image/jpeg;base64,AgM=',
  );
  expect(budget.dataUrl(Uint8Array.of(1), mimeOfName('a.emf'))).toBeNull();
  expect(fits(0)).toBe(false);

  const most = MAX_IMAGE_BYTES;
  // Two bytes are spent already. The first size breaks the limit for one image, three full ones
  // bring the total to 45 MB + 2, a fourth would pass 60 MB, and a single byte still fits: a
  // refused image costs nothing.
  const sizes = [most + 1, most, most, most, most, 1];
  expect(sizes.map(fits)).toEqual([false, true, true, true, false, true]);
});

// The bytes c4a3 are also valid UTF-8, but for a two-byte character, so the declared gb2312 wins.
// The threes of e4bda0 e5a5bd outweigh the same label.
it.each([
  ['efbbbf e4bda0', 'gbk', '你'],
  ['fffe 604f', 'utf-8', '你'],
  ['feff 4f60', undefined, '你'],
  ['c4e3', undefined, '你'],
  ['c4e3', 'utf-8', '你'],
  ['c4e3 95328236', ' "GB2312" ', '你𠀀'],
  ['e4bda0', 'no-such', '你'],
  ['e4bda0 e5a5bd', 'gb2312', '你好'],
  ['c4a3', 'gb2312', '模'],
  ['a741', 'big5', '你'],
  ['93 80 94', 'iso-8859-1', '“€”'],
])('decodes %s declared as %s', (hex, declared, text) => {
  expect(decodeBuffer(Buffer.from(hex.replaceAll(' ', ''), 'hex'), declared)).toBe(text);
});

// A sign is escaped only where Markdown would act on it: "1. a" is, "3.5 c" and the underscores
// inside a_b_c are not.
it.each([
  ['a\r\n\r\n\r\nb \rc\u0007\td', 'a\n\nb\n\nc\td'],
  ['1. a\n  2) b\n3.5 c', '1\\. a\n\n  2\\) b\n\n3.5 c'],
  ['# a\n#a\n>\n- b', '\\# a\n\n#a\n\n\\>\n\n\\- b'],
  ['a\n\tb\n     1. c', 'a\n\n   b\n\n   1\\. c'],
  ['-*_\n--\n---', '-\\*\\_\n\n\\--\n\n\\---'],
  ['>5 mg\n## a', '\\>5 mg\n\n\\## a'],
  ['2*3*4 `x` $a$ &lt;', '2\\*3\\*4 \\`x\\` \\$a\\$ \\&lt;'],
  ['x==1 or y==2 ~~~ C++ ++i', 'x\\==1 or y\\==2 \\~\\~~ C++ \\++i'],
  ['__init__ a_b_c x[[1]]', '\\_\\_init\\_\\_ a_b_c x[\\[1]]'],
  ['[2]: http://a.b/*c_?d=$e', '[2]\\: http://a.b/*c_?d=$e'],
  ['a http://a.b/_c_<http://a.b/_c_>', 'a <http://a.b/_c_>\\<http://a.b/_c_>'],
  ['见http://a.b，2*3*4', '见http://a.b，2\\*3\\*4'],
  [
    'handlers[name](event) @article{knuth} {red}a{/}',
    'handlers[name\\](event) \\@article{knuth} {red}a{\\/}',
  ],
  ['\\<b>', '\\\\\\<b>'],
])('keeps %j plain text', (text, markdown) => {
  expect(textToMarkdown(text)).toBe(markdown);
});

// The blank first row goes, so "a" becomes the header. The widest filled row has two cells, and 0
// counts as filled.
it('writes a table without its blank rows and last columns', () => {
  expect(markdownTable([[null, ' '], ['a', '', ''], [0, 'b|c\r\nd', ' '], ['e']])).toBe(
    '| a |   |\n| --- | --- |\n| 0 | b\\|c<br>d |\n| e |   |',
  );
  expect(markdownTable([[], ['', null]])).toBe('');
});

it.each([
  ['第 # 页，共 # 页', ''],
  ['- # -\nPage # of #\n# | Page\n页码：#', ''],
  ['合同编号 A-17　第 # 页', '合同编号 A-17'],
  ['机密\t#/#\t某公司', '机密 某公司'],
  ['年度 报告', ''],
  ['年度报告 2024', '年度报告 2024'],
])('keeps of the header %j what it alone says', (header, shown) => {
  const headers = header.replaceAll('#', PAGE_SIGN);
  // The same line comes twice as header and once as footer, yet may appear once at most. "年度 报告"
  // vanishes because the heading has the same letters once spaces and asterisks are ignored.
  const markdown = withMargins('# **年度**报告\n\n机密文件', {
    headers: `${headers}\n${headers}`,
    footers: headers,
  });
  expect(markdown).toBe(`# **年度**报告\n\n机密文件${shown && `\n\n页眉：${shown}`}`);
});
