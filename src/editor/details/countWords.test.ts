/*
 * Checks the word count against small Markdown samples, one per rule, then its speed on unclosed
 * marks and the rounding of the reading time.
 */
import { expect, it } from 'vitest';
import { countWords, readingTime } from './countWords';

// In the first row the blanked apostrophe and hyphen leave seven words, and each digit of 2026
// counts by itself: 7 + 4 = 11.
it.each([
  ['words and years', "It's a well-known café in 2026.", 11],
  ['Chinese, Japanese and Korean characters', '今天のメモ 오늘！', 7],
  ['an alias in the place of the title', 'see [[Some long title#Part|it]]', 2],
  ['the section of a link not at all', '[[Plan#Goals of this year]]', 1],
  ['link texts, but no addresses', '[home](https://a.example/b_(c)/d) ![a picture](images/a.png)', 1],
  ['code, but not its language', '```ts\nlet x\n```', 2],
  ['no markup', '<b>bold</b>&nbsp;**too** ==and this==', 4],
  ['emoji', 'ok 👍', 2],
])('counts %s', (_what, markdown, words) => {
  expect(countWords(markdown)).toBe(words);
});

it('takes no longer for a text full of open marks', () => {
  // Going back from each mark would outlast the limit of a test by far.
  for (const mark of ['[[', '![', '[a](', '<', '![](']) countWords(mark.repeat(300_000));
});

it('rounds the reading time', () => {
  // 100 / 400 rounds to 0 and is raised to 1; 2100 / 400 = 5.25 gives 5.
  expect([100, 2100].map(readingTime)).toEqual([1, 5]);
});
