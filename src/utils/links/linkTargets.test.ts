/*
 * Tables of link targets with the path, Markdown target or app address that must come out, odd
 * input included.
 */
import { expect, it } from 'vitest';
import { angleBracketUrl, fileUrlToPath, toAppAssetUrl } from './linkTargets';

it.each([
  ['file:///C:/Users/a%20b/x.pdf', 'C:/Users/a b/x.pdf'],
  ['file://server/share/x.pdf', '//server/share/x.pdf'],
  ['file:///home/u/笔记.md', '/home/u/笔记.md'],
  ['FILE:///home/u/100%.md', '/home/u/100%.md'],
])('finds the file behind %s', (url, path) => {
  // In the last row the stray `%` makes decoding throw, so only the scheme is cut off, in capitals
  // too.
  expect(fileUrlToPath(url)).toBe(path);
});

it.each([
  ['a b (c).pdf', '<a b (c).pdf>'],
  ['C:\\a\n<b>', '<C:%5Ca%3Cb%3E>'],
  [undefined, '<>'],
])('writes the target %j', (target, markdown) => {
  expect(angleBracketUrl(target)).toBe(markdown);
});

it.each([
  ['images/a.png', 'app://images/a.png'],
  ['./IMAGES/a.png', 'app://IMAGES/a.png'],
  ['wallpaper/a.png', 'wallpaper/a.png'],
  ['https://x/images/a.png', 'https://x/images/a.png'],
  [null, null],
])('gives the stored file %j its address', (path, address) => {
  expect(toAppAssetUrl(path)).toBe(address);
});
