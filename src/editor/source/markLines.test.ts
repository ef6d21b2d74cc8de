/*
 * Checks the three ways to mark a selection: around each line's words, around whole lines, or not
 * at all.
 */
import { expect, it } from 'vitest';
import { isSwallowed, markWords, wrapLines } from './markLines';

it.each([
  ['**', '- 甲\n  1. [x] 乙\n\n> 丙 ', '- **甲**\n  1. [x] **乙**\n\n> **丙** '],
  ['**', '甲 **乙** 丙\n**丁**', '**甲 乙 丙**\n**丁**'],
  ['*', '- [ ] [票](app://todo/1)\n- [ ] 乙', '- [ ] [票](app://todo/1)\n- [ ] *乙*'],
  ['**', '| 甲 | 乙 |\n| --- | --- |', '| **甲** | **乙** |\n| --- | --- |'],
  ['`', '甲 [网](https://a.b)\n![图](a.png)', '`甲` [网](https://a.b)\n![图](a.png)'],
])('puts %j around the words of each line', (mark, source, expected) => {
  expect(markWords(source, mark, mark)).toBe(expected);
});

// The fence grows to four backticks, since three within the source would close it.
it.each([
  ['> [!tip] ', '- 甲\n- 乙', '> [!tip]\n> - 甲\n> - 乙'],
  ['> [!tip] ', '**甲**\n\n乙', '> [!tip] **甲**\n>\n> 乙'],
  ['```\n', '甲\n```\n乙\n```', '````\n甲\n```\n乙\n```\n````'],
])('puts %j around all lines', (mark, source, expected) => {
  expect(wrapLines(source, mark)).toBe(expected);
});

// A link's words can hold a picture but no other link.
it.each([
  ['$', 'x', false],
  ['$', '![图](a.png)', true],
  ['[', '![图](a.png)', false],
  ['[', '[a](b)', true],
  ['[[', '甲\n乙', true],
  ['**', '甲\n乙', false],
])('knows whether %j would swallow %j', (mark, selected, expected) => {
  expect(isSwallowed(selected, mark)).toBe(expected);
});
