/*
 * Checks which addresses get linked among Chinese words, and which name a written link shows. The
 * first table and the long texts share one parser, while each link name gets a fresh one with just
 * the other plugin. The long texts compare no result, as what counts there is the time they take.
 */
import MarkdownIt from 'markdown-it';
import { expect, it } from 'vitest';
import { findAddressesInChinese, showWholeAddresses } from './addressEdges';

/**
 * Without `linkify` the parser would look for no bare addresses, and each list would be empty.
 */
const parser = new MarkdownIt({ linkify: true }).use(findAddressesInChinese);

// A row with `undefined` expects each piece between blanks to be linked whole; `[]` expects no
// link.
it.each([
  ['会议：https://a.org/x，密码1234', ['https://a.org/x']],
  ['会议:https://a.org/x,密码1234;或https://a.org/y!', ['https://a.org/x', 'https://a.org/y']],
  ['见https://a.org/x这里，或去a.org看看', ['https://a.org/x']],
  ['（https://a.org）《https://b.org/x》“www.c.org”', ['https://a.org', 'https://b.org/x', 'www.c.org']],
  ['**https://a.org/x**这里', ['https://a.org/x']],
  ['https://a.org/x和https://b.org/y都行', ['https://a.org/x', 'https://b.org/y']],
  ['见example.com。官网:见a.org/x这里，或b.org/中文', ['example.com', 'a.org/x', 'b.org/中文']],
  ['https://中文a.org/文b.org', undefined],
  ['邮箱me@a.org谢谢', ['me@a.org']],
  ['https://a.org/wiki/中文。', ['https://a.org/wiki/中文']],
  ['https://a.org/中文Wiki百科/战争_(小说)?q=词', ['https://a.org/中文Wiki百科/战争_(小说)?q=词']],
  ['https://a.org/2024年度总结.pdf https://a.org/2024年/五月', undefined],
  ['https://例子.中国/路', ['https://例子.中国/路']],
  ['修改 main.py 和 README.md#use 文件，见报告.docx、config.json、a.md/b.md 或 //c.rs', []],
  ['example.app a.xyz/b 在example.top，', ['example.app', 'a.xyz/b', 'example.top']],
  ['1.中国 选B.中国 event.target Main.java model.pt', []],
  ['BANK.COM\u3164.evil.com a.org\u115f/x', ['BANK.COM', 'a.org']],
  ['https://bank.com\u2800.evil.com https://a.org/x\u00ady\u200b', ['https://bank.com', 'https://a.org/x']],
  ['https://main.py www.docs.rs/a www.a.xyz me@docs.rs baidu.com/s?wd=x.py example.com', undefined],
])('finds the addresses of %s', (text, addresses = text.split(' ')) => {
  const tokens = parser.parseInline(text, {})[0]?.children ?? [];
  // The token right behind an opening one holds the words that the link shows.
  expect(tokens.flatMap(({ type }, at) => (type === 'link_open' ? tokens[at + 1]?.content : []))).toEqual(
    addresses,
  );
});

// Without its unseen signs the first name has a dot and no blank, so it is shown stripped. The
// second has a blank, so its joiner stays.
it.each([
  ['[bank.com\u3164\u200b.evil.com](https://bank.com.evil.com)', 'bank.com.evil.com'],
  ['[👨\u200d👩 Ltd. site](https://a.org)', '👨\u200d👩 Ltd. site'],
])('calls the link of %s %s', (text, name) => {
  const html = new MarkdownIt().use(showWholeAddresses).renderInline(text);
  expect(html).toContain(`>${name}</a>`);
});

/** Read back from each of its places, the first would take minutes. */
it.each([
  `https://${'a'.repeat(200_000)}中`,
  '中a'.repeat(50_000),
  'https://a.b/x中'.repeat(2000),
  '中a.org'.repeat(20_000),
  'www.'.repeat(50_000),
])('reads a long text in moments', (text) => void parser.renderInline(text));
