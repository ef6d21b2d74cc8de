/*
 * Checks that a new file name gets its extension from the file's type or old name, and that a file
 * offering neither is refused.
 */
import { expect, it } from 'vitest';
import { imageFileFromBlob } from './imageFileFromBlob';

it.each([
  ['image/jpeg', 'x.png', /^paste_\d+_[0-9a-z]{1,6}\.jpg$/],
  ['', 'shot.JPEG', /\.jpeg$/],
  ['image/pjpeg', 'saved.jfif', /\.jpg$/],
  ['image/svg+xml', '', /\.svg$/],
])('names a file of type "%s" called "%s"', (type, name, expected) => {
  expect(imageFileFromBlob({ type, name })).toMatch(expected);
});

it('refuses what is no image that it knows', () => {
  expect(() => imageFileFromBlob({ type: 'application/pdf', name: 'a.pdf' })).toThrow('无法识别图片格式');
});
