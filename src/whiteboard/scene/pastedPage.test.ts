// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { readPage } from './pastedPage';

const PICTURE = '<img src="https://a.b/c.png" alt="图">';
/**
 * The two addresses differ, and readPage prefers the stored one to the src.
 */
const NOTE_PICTURE = '<img src="app://images/a.png" data-stored-src="images/a.png">';
const read = (html: string, plain = 'plain') => readPage({ html, plain });

// Without pictures the plain text wins, hence 'plain' in the first row. With one, the words come
// from the HTML, and a tab parts the cells of a table. The image without a src in the last row is
// left out.
it.each([
  ['<p>只有字</p>', 'plain', []],
  [
    `<style>p{}</style><h1>题</h1><p>一<b>二</b></p><a href="/d">${PICTURE}</a>尾`,
    '题\n一二\n尾',
    ['https://a.b/c.png'],
  ],
  [
    `${PICTURE}<table><tr><td>名</td><td>数</td></tr><tr><td>梨</td><td>5</td></tr></table>`,
    '名\t数\n梨\t5',
    ['https://a.b/c.png'],
  ],
  [PICTURE, '', ['https://a.b/c.png']],
  ['<p>字</p><img src="http://zezar.localhost/app/images/b.png"><img>', '字', ['app://images/b.png']],
])('reads the page %s', (html, words, pictures) => {
  expect(read(html)).toEqual({ words, pictures });
});

// Where plain text and HTML differ only in blanks, the plain text is kept, so 2*3*4 keeps its
// asterisks. Otherwise it is read as Markdown, and an attachment leaves its name among the words.
it.each([
  ['<p data-pm-slice="">2*3*4</p>', '2*3*4', '2*3*4'],
  [
    `<p data-pm-slice="">一<b>二</b></p>${NOTE_PICTURE}<p>三</p>`,
    '一**二**\n\n![](images/a.png)\n\n- 2\\*3\\*4',
    '一二\n• 2*3*4',
  ],
  [
    '<table data-pm-slice=""><tr><td>甲</td><td></td></tr><tr><td>乙</td><td>2</td></tr></table>',
    '| 甲 |  |\n| --- | --- |\n| 乙 | 2 |',
    '甲 |\n乙 | 2',
  ],
  [
    '<p data-pm-slice="">一</p><img src="app://attachments/a.pdf" data-stored-src="attachments/a.pdf">',
    '一\n\n![报告.pdf](attachments/a.pdf)\n\n---',
    '一\n报告.pdf',
  ],
])('reads the words of the note %s', (html, plain, words) => {
  expect(read(html, plain).words).toBe(words);
});
