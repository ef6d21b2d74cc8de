/*
 * Checks how recordings are told from pictures, which targets a text yields and how pasted
 * pictures are named.
 */
import { expect, it } from 'vitest';
import {
  extractImageSources,
  imageExtensionForMime,
  isAudioSource,
  pastedImageFileName,
} from './imageSources';

// An audio extension counts only at the end or before a `?`, so `a.webm.png` is a picture.
it.each([
  [' Audio/a.png', true],
  ['app://audio/1', true],
  ['data:audio/ogg;base64,AA', true],
  ['attachments/a.M4A?t=1', true],
  ['images/mp3.png', false],
  ['images/a.webm.png', false],
])('tells a recording from a picture: %s', (source, isAudio) => {
  expect(isAudioSource(source)).toBe(isAudio);
});

it('finds the pictures of a text, without links and recordings', () => {
  // `b.png` has no `!` before it, `r.webm` is a recording and the last picture is never closed, so
  // two targets remain.
  const markdown = '![a](images/a.png) [b](b.png)\n![录音](audio/r.webm)![](images/c (1).png) ![d](d.png';
  expect(extractImageSources(markdown)).toEqual(['images/a.png', 'images/c (1).png']);
});

it.each([
  ['image/jpeg', 'jpg'],
  ['image/svg+xml', 'svg'],
  ['image/WebP', 'webp'],
  ['image/', 'png'],
  [undefined, 'png'],
])('names the file of %s with .%s', (mime, extension) => {
  expect(imageExtensionForMime(mime)).toBe(extension);
  expect(pastedImageFileName(mime)).toMatch(new RegExp(`^paste_\\d+_[a-z0-9]{1,6}\\.${extension}$`));
});
