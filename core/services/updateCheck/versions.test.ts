/*
 * Pins how versions compare and how they are read from addresses: 2.10 beats 2.9 because parts
 * count as numbers, and a preview equals its release.
 */
import { expect, it } from 'vitest';
import { compareVersions, extractVersionFromReleaseUrl } from './versions';

it.each([
  ['v2.10.0', '2.9.9', 1],
  ['2.3', '2.3.0', 0],
  ['2.3', '2.3.1', -1],
  ['2.4.0-beta.1', ' V2.4.0 ', 0],
  ['2.x', '2.0', 0],
  ['2.1b', '2.1', 0],
])('%s against %s: %i', (a, b, sign) => {
  // compareVersions returns a plain difference, so its sign is what counts.
  expect(Math.sign(compareVersions(a, b))).toBe(sign);
});

it.each([
  ['https://github.com/a/b/releases/tag/v2.4.1', '2.4.1'],
  ['https://github.com/a/b/Releases/Tag/2.4.1-rc.1/files?x#y', '2.4.1'],
  ['https://github.com/a/b/releases', ''],
])('%s is the page of "%s"', (url, version) => {
  expect(extractVersionFromReleaseUrl(url)).toBe(version);
});
