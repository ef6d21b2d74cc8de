/*
 * Renames links from one title to another in short Markdown texts and compares the whole result,
 * so a changed alias, section, piece of code or link to another title shows up too.
 */
import { expect, it } from 'vitest';
import { createLinkRenamer } from './renameLinks';

it.each([
  ['keeps the alias, in any letter case', '[[plan|see here]]', '[[Plan 2025|see here]]'],
  ['keeps the section of an embed', '![[Plan#Goals|x]]', '![[Plan 2025#Goals|x]]'],
  ['takes every link', '[[Plan]] and [[Plan]]', '[[Plan 2025]] and [[Plan 2025]]'],
  ['keeps code inside a link', '[[Plan|`x`]]', '[[Plan 2025|`x`]]'],
  [
    'takes links with blanks, and those in tables',
    '[[ Plan ]]\n| [[Plan\\|x]] |',
    '[[Plan 2025]]\n| [[Plan 2025\\|x]] |',
  ],
  ['finds a link behind one that is open', '[[Plan|a\n[[Plan]]', '[[Plan|a\n[[Plan 2025]]'],
  ['finds a link behind code that looks open', '`[[Plan|` [[Plan]]', '`[[Plan|` [[Plan 2025]]'],
])('%s', (_rule, before, after) => {
  expect(createLinkRenamer({ oldTitle: 'Plan', newTitle: 'Plan 2025' })(before)).toBe(after);
});

it.each(['[[Planning]] \\[\\[Plan\\]\\] [[Plan', '`[[Plan]]`', '```\n[[Plan]]\n```', '~~~\n[[Plan|x]]\n~~~'])(
  'leaves %o alone',
  (text) => {
    expect(createLinkRenamer({ oldTitle: 'Plan', newTitle: 'Plan 2025' })(text)).toBe(text);
  },
);

it('takes every character of both titles as it is', () => {
  // As a replacement string the new title would have its $& turned into the matched text.
  expect(
    createLinkRenamer({ oldTitle: 'C++ (a|b)? $1', newTitle: "$& $' \\1" })('[[C++ (a|b)? $1#x]] [[C]]'),
  ).toBe("[[$& $' \\1#x]] [[C]]");
});

it('renames no link twice', () => {
  const rename = createLinkRenamer({ oldTitle: 'C', newTitle: 'C#' });
  // The second pass meets [[C#]], which could also be read as a link to "C" with an empty section.
  expect(rename(rename('[[C]]'))).toBe('[[C#]]');
});

it('tells a title from the longer ones that begin like it', () => {
  const rename = createLinkRenamer({
    oldTitle: 'C',
    newTitle: 'C [旧]',
    longerTitles: ['C# 入门', 'C | 知乎'],
  });
  // [[C|知乎]] could be "C" with an alias, but it stays because it counts as the longer title even
  // without the blanks around the bar.
  expect(rename('[[C]] [[C#指针|x]] [[C# 入门]] [[C# 入门#一]] [[C | 知乎]] [[C|知乎]]')).toBe(
    '[[C [旧]]] [[C [旧]#指针|x]] [[C# 入门]] [[C# 入门#一]] [[C | 知乎]] [[C|知乎]]',
  );
  // A plain bar in the new title would begin an alias or end the table cell, so it comes out
  // full-width.
  expect(createLinkRenamer({ oldTitle: 'C# 入门', newTitle: 'a | b' })('| [[C# 入门]] |')).toBe(
    '| [[a ｜ b]] |',
  );
});
