/*
 * Pins down the HTML that the renderer makes of note Markdown: which links it follows, which text
 * it must leave alone, and how it treats typography, tabs, code and raw tags. Each test builds a
 * fresh renderer, nearly all through `render`, so no state passes between them.
 */
import { expect, it } from 'vitest';
import { createMarkdownRenderer } from './createMarkdownRenderer';

/**
 * Trims the line break that ends a block. The last test calls the renderer itself and so expects
 * it.
 */
const render = (markdown: string, baseFileUrl?: string) =>
  createMarkdownRenderer({ html: true, baseFileUrl }).render(markdown).trim();

it.each([
  ['[f](attachments/a.pdf)', '<a href="app://attachments/a.pdf">f</a>'],
  ['[f](/audio/a.ogg)', '<a href="app://audio/a.ogg">f</a>'],
  ['![](images/a.png)', '<img src="app://images/a.png" alt="">'],
  ['![a\\_b #c](<images/截 图.png>)', '<img src="app://images/截 图.png" alt="a_b #c">'],
  ['[d](<file:///C:/a b.pdf>)', '<a href="file:///C:/a%20b.pdf">d</a>'],
  ['www.example.com', '<a href="http://www.example.com">www.example.com</a>'],
])('links %s', (markdown, html) => {
  expect(render(markdown)).toBe(`<p>${html}</p>`);
});

// A refused target leaves the whole source standing, brackets included, which is why the input is
// also the expected text.
it.each([
  '[x](about:blank)',
  '![y](about:blank)',
  '[x](#top)',
  '[n](notes/a.md)',
  '[x](javascript:alert(1))',
])('shows %s as text', (markdown) => expect(render(markdown)).toBe(`<p>${markdown}</p>`));

it.each([
  '(a) 现金；(b) 转账；(c) 支票 (TM) (r)',
  '../图片/甲 和 .../乙，1..10，f(...args)',
  '好!!!! 真的????',
  'a,,b +-5',
  'https://a.cn/b--c',
])('leaves the words of %s as they are', (markdown) => {
  // Addresses still become links, so the tags are taken out and only the words compared.
  expect(render(markdown).replace(/<[^>]+>/g, '')).toBe(markdown);
});

it('shows tags that are words', () => {
  const text = '返回 List<String> 和 <T extends Foo>，<b>粗</b>';
  // `<name>` alone on its line is a block of HTML, the others are inline, so both renderer rules
  // are tried.
  expect(render(`${text}\n\n<name>\n`)).toBe(
    '<p>返回 List&lt;String> 和 &lt;T extends Foo>，<b>粗</b></p>\n&lt;name>',
  );
});

it('sets dashes, quotes and the ellipsis', () => {
  // Two dashes become –, three become —, and a run of four stays.
  expect(render('他说"好"...然后?... 1990--2000 a -- b 或---者 ----')).toBe(
    '<p>他说“好”…然后?… 1990–2000 a – b 或—者 ----</p>',
  );
});

it('keeps the tabs of code that was pasted as text', () => {
  const tab = (count: number) => `<span class="markdown-tabs">${'\t'.repeat(count)}</span>`;
  const html = `<p>def a():<br>\n${tab(1)}if b:<br>\n${tab(2)}c${tab(1)}# d</p>`;
  // A tab written as an entity and a real one must give the same HTML. Within inline code, tabs
  // get no span.
  expect(render('def a():\n&#9;if b:\n&#9;&#9;c&#9;# d')).toBe(html);
  expect(render('def a():\n\tif b:\n\t\tc\t# d')).toBe(html);
  expect(render('`a\n\tb`')).toBe('<p><code>a \tb</code></p>');
});

it('follows the relative links of a document outside the notes', () => {
  const base = 'file:///home/me/docs/read.md';
  expect(render('[d](sub/b.md)', base)).toContain('href="file:///home/me/docs/sub/b.md"');
  // Even with a base, anchors and addresses without a scheme stay text.
  expect(render('[d](#top)', base)).toBe('<p>[d](#top)</p>');
  expect(render('[d](//host/x)', base)).toBe('<p>[d](//host/x)</p>');
});

it('colours code in known languages and escapes all other', () => {
  expect(render('```js\nlet a\n```')).toContain('<span class="hljs-keyword">let</span>');
  // An unknown language makes `highlightCode` answer "", and markdown-it then escapes the code
  // itself.
  expect(render('```nothing\n<b>\n```')).toContain('&lt;b&gt;');
});

it('shows HTML as text unless told otherwise', () => {
  expect(createMarkdownRenderer().render('<b>x</b>')).toBe('<p>&lt;b&gt;x&lt;/b&gt;</p>\n');
});
