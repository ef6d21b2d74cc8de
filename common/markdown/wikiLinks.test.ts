/*
 * Writes titles as links with `writeWikiTarget`, finds them again with `listWikiLinks`, and
 * expects `parseWikiLinkTarget` to lead back to a title the lookup knows.
 */
import { expect, it } from 'vitest';
import { createTitleLookup, listWikiLinks, parseWikiLinkTarget, writeWikiTarget } from './wikiLinks';

it.each([
  '如何选电脑 | 知乎',
  'C# 入门',
  '[重要] 周会',
  'sleep [duplicate]',
  'array[i][j] 与指针',
  '什么是 ]] 和 [[ ？',
  'a] b',
  '[草稿 未完',
  '#100天挑战',
  '|x|',
  'C:\\',
  'What is `keyof`?',
])('a link to %s leads there, with a section and another text, too', (title) => {
  // The shorter titles tempt the parser to stop early: cut at "C", the second link to "C# 入门"
  // would get the section "入门#一" and fail the last check.
  const isTitle = createTitleLookup([title, 'C', '如何选电脑']);
  const links = listWikiLinks(`[[${writeWikiTarget(title)}]] 和 [[${writeWikiTarget(title)}#一|这里]]`);
  expect(links).toHaveLength(2);
  for (const link of links) expect(isTitle(parseWikiLinkTarget(link, isTitle).target)).toBe(true);
  expect(parseWikiLinkTarget(links[1] ?? '', isTitle)).toMatchObject({ section: '一', alias: '这里' });
});

// "b" matches no beginning, so after a limited number of tries the cut falls at the first "#".
it('reads a link of a hundred thousand signs, as nobody but a program writes it', () => {
  const link = 'a#'.repeat(100_000);
  expect(parseWikiLinkTarget(link, createTitleLookup(['b'])).target).toBe('a');
});

it('leads to a clip whose title has the odd blanks of its page, which rich text stores as plain ones', () => {
  const isTitle = createTitleLookup(['寒假安排\u00a0-\u00a0青山中学\u200b']);
  expect(isTitle('寒假安排 - 青山中学')).toBe(true);
});
