/*
 * Checks that a picture's name is found in the various notations of notes and whiteboards, and is
 * not mistaken for a similar one. Both tables go through one helper, which indexes the texts first
 * and then looks the name up.
 */
import { expect, it } from 'vitest';
import { collectReferencedImageNames, isImageReferenced } from './imageReferences';

const isNamedIn = (fileName: string, ...texts: unknown[]) =>
  isImageReferenced(fileName, collectReferencedImageNames(texts));

it.each([
  ['170_ab.png', '![](images/170_ab.png)'],
  ['170_ab.png', String.raw`![](images/170\_ab.png "a title")`],
  ['170_ab.png', '<img width="5" src="app://images/170_ab.png?t=1">'],
  ['170_ab.png', 'src=170_ab.png'],
  ['ab12.png', '{"fileMap":{"x":{"fileName":"ab12.png"}}}'],
  ['ab12.png', String.raw`{"content":"{\"fileMap\":{\"x\":{\"fileName\":\"ab12.png\"}}}"}`],
  ['IMG_1.PNG', 'images/img_1.png'],
  ['img_1.png', 'images/IMG_1.PNG'],
  ['my pic (1).png', '![](<images/my pic (1).png>)'],
  ['my pic (1).png', String.raw`![](images/my%20pic%20\(1\).png)`],
  ['my pic.png', '打了 50% 的折扣 ![](images/my%20pic.png) %ff'],
  ['my pic.png', '%E4%BD images/my%20pic.png'],
  ['全家福.jpg', '见images/%E5%85%A8%E5%AE%B6%E7%A6%8F.jpg。'],
  ['a.png', '先看a.png和b.png'],
  ['b.png', '先看a.png和b.png'],
  ['a.tiff', 'images/a.tiff'],
  ['a.png', 'images/a.pngx'],
  // Types that no pattern knows must not be taken for unused.
  ['170_ab.jfif', '![](images/170_ab.jfif)'],
  ['170_ab', '![](images/170_ab)'],
])('finds %s in %s', (fileName, text) => {
  expect(isNamedIn(fileName, 'another text', null, undefined, '', 5, text)).toBe(true);
});

// A plain name such as a.tif is looked up among the collected names only; a substring search would
// find it in a.tiff.
it.each([
  ['a.tif', 'images/a.tiff'],
  ['b.png', 'images/ab.png'],
  ['a.png', 'images/a.jpg and a png'],
  ['新图.png', 'images/旧图.png'],
])('does not take %s for %s', (fileName, text) => {
  expect(isNamedIn(fileName, text)).toBe(false);
});

it('does not join names over the border of two texts', () => {
  // The space makes this no plain name, so the joined texts are searched, where a line break parts
  // a from b.png.
  expect(isNamedIn('a b.png', 'a', ' b.png')).toBe(false);
});
