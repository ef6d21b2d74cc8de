/*
 * Checks how HTML in notes is read as Markdown, how pictures inside HTML become tags, and which
 * title is found for a text.
 */
import { expect, it } from 'vitest';
import { findTitle } from './outsideCode';
import { readHtmlBlocks, writeTagsInHtml } from './readHtmlBlocks';

// Each row holds a name, a text and the expected result, where undefined means that the text must
// come back unchanged. The 4000 boxes make 80,000 characters, which is below the limit on length,
// so it is the limit on depth that stops them.
it.each([
  [
    'a title with a logo, and badges',
    '<h1 align="center"><p>\n  <img src="l.png" alt="标"><br>\n  项目\n</p></h1>\n<p align="center">\n  <a href="https://c"><img src="c.svg"></a>\n</p>\n\n文',
    '# ![标](l.png) 项目\n\n[![](c.svg)](https://c)\n\n文',
  ],
  [
    'Markdown in a box that another block ends',
    '文\n<div align="center">\n\n**粗**\n\n<p>段</p>\n\n</div>\n\n<div class="x">\n\n甲\n\n</div>',
    '文\n\n**粗**\n\n段\n\n<div class="x">\n\n甲\n\n</div>',
  ],
  [
    'people in a table',
    '<table><tr><td align="center"><img src="a.png"><br><b>张</b></td><td>李</td></tr></table>',
    '|  |  |\n| --- | --- |\n| ![](a.png)<br>**张** | 李 |',
  ],
  ['Markdown in a box', '<center>![[图.png]]</center>\n\n文', '![[图.png]]\n\n文'],
  ['code', '```\n<p align="center">甲</p>\n```', undefined],
  ['thousands of boxes in one another', '<div align="center">'.repeat(4000), undefined],
  ['a remark', '<!-- <p align="center">甲</p> -->', undefined],
  ['colours', '<p align="center" style="color: red">甲</p>', undefined],
  ['a part that unfolds', '<details><summary>甲</summary><img src="a.png"></details>', undefined],
])('reads blocks of HTML as Markdown: %s', async (_what, text, expected) => {
  expect(await readHtmlBlocks(text)).toBe(expected ?? text);
});

it('shows pictures by tags where no Markdown is read', async () => {
  const picture = '[![a "b"](images/1.png "t")](https://c)';
  const tags = '<a href="https://c"><img src="app://images/1.png" alt="a &quot;b&quot;"></a>';
  // Neither picture here may change: the first stands after the blank line that ends the block,
  // the second in a pre.
  const rest = '\n</details>\n\n![](images/2.png)\n\n<pre>![](a)</pre>';
  expect(await writeTagsInHtml(`<details>\n${picture}${rest}`)).toBe(`<details>\n${tags}${rest}`);
});

// In the third row the first heading holds just a logo and gives no title, so the search goes on
// to the next. That one was HTML, where asterisks are plain signs and stay.
it.each([
  ['# 项目 [![npm][a]][b] ![](c.svg) <sup>[![x](y)](z)</sup> <!-- x -->', '项目'],
  ['# [项目](https://a.cn) &nbsp; <img src="a.png"> `![a](b)`', '项目 `![a](b)`'],
  ['# ![logo](l.png)\n\n<h1 align="center"><img src="l.png">**项目**</h1>', '**项目**'],
  ['# a[0][1] 与 b(c)', 'a[0][1] 与 b(c)'],
  ['文', ''],
])('finds the title of %s', async (text, title) => {
  expect(await findTitle(text)).toBe(title);
});
