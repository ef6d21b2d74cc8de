/*
 * Zips small books in memory, converts them and checks the title and Markdown, or the message of
 * the error. Tests spread their chapters over a shared container and package. A chapter that the
 * package names but the archive lacks is skipped, so a test can do with one of the two.
 */
import { expect, it, vi } from 'vitest';
import { zipWith } from '../../../../tests/support/officeFiles';
import { ImageBudget } from '../textUtils';
import { epubToMarkdown } from './epubToMarkdown';

vi.setConfig({ testTimeout: 60_000 });

const convert = (entries: Record<string, string | Buffer>) =>
  epubToMarkdown(zipWith(entries), { budget: new ImageBudget() });

/**
 * The reading order is that of the itemrefs, so `b` comes before `a`, and `unknown` drops out
 * because no item has that id. Addresses count from `book/`: `text/a%20b.xhtml` is the entry
 * `book/text/a b.xhtml`, while the percent sign of `100%.xhtml` escapes nothing and stays.
 */
const BOOK = {
  'META-INF/container.xml': '<container><rootfile full-path="book/all.opf"/></container>',
  'book/all.opf': `<package><title> 书 </title><item id="a" href="text/a%20b.xhtml"/><item id="b" href="100%.xhtml"/>
    <itemref idref="b"/><itemref idref="unknown"/><itemref idref="a"/></package>`,
};

it('reads the chapters in their order, with the pictures that they name', async () => {
  const book = await convert({
    ...BOOK,
    'book/text/a b.xhtml': '<p>二<img src="../art/a%20b.png?v=1"/><img src="lost.png"/></p>',
    'book/100%.xhtml':
      '<html><head><title/><script src="a.js" /></head><body><svg width="9"><image xlink:href="art/a%20b.png"/></svg><p>一</p></body></html>',
    'book/art/a b.png': 'png',
  });
  const picture = '![](data:image/png;base64,cG5n)';
  // `cG5n` is the three bytes of `png` in base64. The second picture is not in the archive, so its
  // placeholder stands there.
  expect(book).toEqual({ title: '书', markdown: `${picture}\n\n一\n\n---\n\n二${picture}［图片］` });
});

it('ends an empty element where it stands', async () => {
  const book = await convert({
    ...BOOK,
    'book/text/a b.xhtml':
      '<blockquote/><p>一<b class="x"/>二<br/>三<i /></p><p><a href="https://a/">四</a></p><table><tr><td colspan="2"/><td>五</td></tr></table>',
  });
  // Left open, the blockquote would take in the whole chapter. The empty cell still spans two
  // columns.
  expect(book.markdown).toBe('一二  \n三\n\n[四](https://a/)\n\n|   |   | 五 |\n| --- | --- | --- |');
});

it('marks notes', async () => {
  const book = await convert({
    ...BOOK,
    'book/100%.xhtml': `<p>零<a class="footnote-reference brackets" href="#n0">0</a>一<a epub:type="noteref" href="#n1">1</a>二<a href="text/a%20b.xhtml#n2"><sup>2</sup></a>三<sup><a
      href="text/a%20b.xhtml#n3">3</a></sup></p>`,
    'book/text/a b.xhtml': '<p id="n2">注<a href="../100%.xhtml#r2">↩</a></p>',
  });
  // The first two marks get their `<sup>` from the converter, the others bring their own. The
  // arrow back to the text is gone.
  expect(book.markdown).toBe('零\\[0\\]一\\[1\\]二\\[2\\]三\\[3]\n\n---\n\n注');
});

it('refuses a protected book, but not for its fonts', async () => {
  // These addresses count from the root of the archive, and are decoded before they are compared
  // with the chapters.
  const encryptedBook = (name: string) => ({
    ...BOOK,
    'META-INF/encryption.xml': `<encryption xmlns:enc="x"><enc:CipherReference URI="book/${name}"/></encryption>`,
    'book/text/a b.xhtml': '<p>一</p>',
  });
  await expect(convert(encryptedBook('text/a%20b.xhtml'))).rejects.toThrow('版权保护');
  expect(await convert(encryptedBook('a.otf'))).toMatchObject({ markdown: '一' });
});

it('reads a package file in UTF-16', async () => {
  const book = await convert({
    ...BOOK,
    'book/all.opf': Buffer.from(`\ufeff${BOOK['book/all.opf']}`, 'utf16le'),
    'book/text/a b.xhtml': '<p>一</p>',
  });
  expect(book).toEqual({ title: '书', markdown: '一' });
});

it('tells a book without text from a file that is none', async () => {
  await expect(convert(BOOK)).rejects.toThrow('电子书里没有正文');
  // Without a container there is no path to a package, so this fails before any chapter is looked
  // for.
  await expect(convert({ mimetype: 'application/epub+zip' })).rejects.toThrow('不是有效的 EPUB 电子书');
});
