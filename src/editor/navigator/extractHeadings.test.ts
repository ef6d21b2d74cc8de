/*
 * Runs small notes through the heading extraction and compares level and text, with cases for
 * closing hashes, inline marks, front matter and code fences that are nested, left open or in a
 * list.
 */
import { expect, it } from 'vitest';
import { extractHeadings } from './extractHeadings';

it.each([
  ['## Title ##\n#tag\n####### seven\n# \n## ##', ['2 Title']],
  ['## C#\r\n# F# #\r\n', ['2 C#', '1 F#']],
  ['# 1. **Buy** 2\\*3 `a_b`', ['1 1. Buy 2*3 a_b']],
  ['---\n# comment\ntags:\n---\n# after', ['1 after']],
  ['~~~\n# code\n```\n# code\n~~~\n# after', ['1 after']],
  ['````md\n```\n# code\n```\n````\n# after', ['1 after']],
  ['```\n``` still open\n# code', []],
  ['```inline``` code\n# after', ['1 after']],
  ['- ```sh\n  ls\n  ```\n# after', ['1 after']],
])('lists of %j', (markdown, listed) => {
  expect(extractHeadings(markdown).map(({ level, text }) => `${level} ${text}`)).toEqual(listed);
});
