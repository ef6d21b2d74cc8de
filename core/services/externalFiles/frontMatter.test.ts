/*
 * Feeds small texts to parseFrontMatter and checks both where the front matter ends and what is
 * read from it. The first two tables test the delimiters alone; the later ones wrap their lines
 * with `block`, so they also rely on the block being found.
 */
import { describe, expect, it } from 'vitest';
import { parseFrontMatter } from './frontMatter';

const block = (...lines: string[]) => `---\n${lines.join('\n')}\n---\n正文`;

describe('the block', () => {
  it.each([
    ['is everything up to the second line of hyphens', '---\ntitle: a\n---\n正文\n---\n', '正文\n---\n'],
    ['may have blanks behind its hyphens', '--- \t\ntitle: a\n---  \n正文', '正文'],
    ['may end the text', '---\ntitle: a\n---', ''],
    ['may hold one empty line', '---\n\n---\n正文', '正文'],
  ])('%s', (_, text, body) => {
    expect(parseFrontMatter(text).body).toBe(body);
  });

  // A refused block costs nothing: all three fields are null and the body is the whole text,
  // hyphens included.
  it.each([
    ['two lines of hyphens in a row', '---\n---\ntitle: a\n---\n正文'],
    ['no second line of hyphens', '---\ntitle: a\n正文'],
    ['longer lines', '----\ntitle: a\n----\n正文'],
    ['text between two dividers', '---\n今天: 晴\n去了公园。\n---\n正文'],
    ['a list below a sentence', '---\n会议: 周三\n\n- 蛋糕\n---\n正文'],
    ['a blank line below a divider', '---\n\n今天: 晴\n---\n正文'],
    ['text before it', '\n---\ntitle: a\n---\n正文'],
  ])('is none with %s', (_, text) => {
    expect(parseFrontMatter(text)).toEqual({ title: null, tags: null, created: null, body: text });
  });
});

// An empty list means that the last tags line held nothing, null that there was no such line.
// "-three" has no blank behind its hyphen, so it ends the list and "- four" is lost too.
it.each([
  [['tags: [a, "b", #c, ]'], ['a', 'b', 'c']],
  [["Tag: '工作'，计划, 2024  x"], ['工作', '计划', '2024', 'x']],
  [
    ['tags:', '  - one', '- "two words"', '-three', '- four'],
    ['one', 'two words'],
  ],
  [['tags: old', 'tags:', '- new'], ['new']],
  [['tags: old', 'tags:'], []],
  [['title: no tags', ' tags: indented'], null],
])('finds the tags of %j', (lines, tags) => {
  expect(parseFrontMatter(block(...lines)).tags).toEqual(tags);
});

// Each value is read twice, as a title and as the only tag in brackets, so none may contain a
// comma.
it.each([
  ['关于"AI"', '关于"AI"'],
  ['"AI"和"BI"', '"AI"和"BI"'],
  ['"关于\\"AI\\""', '关于"AI"'],
  ["'It''s'", "It's"],
  ["'It's'", "It's"],
  ['"关于"AI""', '关于"AI"'],
  ['"C:\\new"', 'C:\\new'],
  ['"一', '一'],
])('reads the title %s', (written, title) => {
  expect(parseFrontMatter(block(`title: ${written}`, `tags: [${written}]`))).toMatchObject({
    title,
    tags: [title],
  });
});

// The last title wins, but the first readable date stays: "Chapter 5" gives null, so the next line
// may still fill `created`, and 2020-01-01 comes too late.
it('takes the last title and the first date that can be read', () => {
  const lines = [
    'title: "一"',
    "TITLE: '二: 3'",
    'date: Chapter 5',
    'created: "2024-03-05 10:20"',
    'date: 2020-01-01',
  ];
  expect(parseFrontMatter(block(...lines))).toMatchObject({ title: '二: 3', created: '2024-03-05 10:20' });
});
