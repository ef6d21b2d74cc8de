/*
 * Checks normalizeLinkHref with three tables: values that become an address, values that give an
 * empty string, and relative ones that depend on allowRelative.
 */
import { expect, it } from 'vitest';
import { normalizeLinkHref } from './normalizeLinkHref';

it.each([
  [' <https://EXAMPLE.com/a b> ', 'https://example.com/a%20b'],
  ['\u201cexample.com\u201d\u200b', 'https://example.com/'],
  ['\u202ahttps://a.org/\u200bx\u202c', 'https://a.org/x'],
  ['me@example.com', 'mailto:me@example.com'],
  ['//example.com/a', 'https://example.com/a'],
  ['localhost:8080/a', 'https://localhost:8080/a'],
  ['file.txt', 'https://file.txt/'],
  ['例子.com/路', 'https://xn--fsqu00a.com/%E8%B7%AF'],
  ['例子.中国', 'https://xn--fsqu00a.xn--fiqs8s/'],
  ['images/a b.png', 'app://images/a b.png'],
  ['app://note/12', 'app://note/12'],
  ['tel:+49123', 'tel:+49123'],
])('reads "%s" as %s', (value, address) => {
  expect(normalizeLinkHref(value)).toBe(address);
});

// Relative targets are allowed here, so each value is refused on its own account: C: reads as a
// scheme that isn't listed, and "two words" has a blank.
it.each([
  undefined,
  '',
  'mailto:',
  'http://',
  'about:blank',
  'ftp://example.com',
  'C:\\x.txt',
  'javascript:alert(1)',
  'java\nscript:alert(1)',
  'https://a\u0000.b',
  'two words',
  'https://bank.com\u3164.evil.com',
  'bank.com\u200b.evil.com/x',
  'me@bank.com\u2800.evil.com',
])('finds no link in %j', (value) => {
  expect(normalizeLinkHref(value, { allowRelative: true })).toBe('');
});

// None of these is a host: in 1.Excel整理, Han characters follow Excel where the host would have to
// end.
it.each(['#sec', 'notes/a.md', '1.明天去买菜', '1.Excel整理'])(
  'lets "%s" through only on request',
  (value) => {
    expect(normalizeLinkHref(value)).toBe('');
    expect(normalizeLinkHref(value, { allowRelative: true })).toBe(value);
  },
);
