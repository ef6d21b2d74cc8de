/*
 * Checks the way from typed text to stored Markdown and back. Signs that Markdown would read as
 * formatting get escaped, while links, code and formulas stay as they are. The way back gives the
 * text to show together with `write`, the function that stores it after a change.
 */
import { expect, it } from 'vitest';
import { markdownToTyped, typedToMarkdown } from './typedText';

it.each([
  ['\\\\192.168.1.5\\共享', '\\\\\\\\192.168.1.5\\\\共享'],
  ['    各位同事：\n    1. 带证件', '&nbsp;&nbsp;&nbsp;&nbsp;各位同事：\n&nbsp;&nbsp;&nbsp;&nbsp;1. 带证件'],
  ['李雷 <lilei@corp.cn> 2*3*4', '李雷 \\<lilei@corp.cn> 2\\*3\\*4'],
  ['$x_1*y*z$ `a*b*c` 5*6*7', '$x_1*y*z$ `a*b*c` 5\\*6\\*7'],
  ['- a\n    - b\n* c', '- a\n    - b\n* c'],
  ['**急** #工作 \\\\pc\\x 2*3*4 [[计划]]', '**急** #工作 \\\\\\pc\\x 2\\*3\\*4 [[计划]]'],
  ['[会议](<app://note/a>) <a@b.cn>', '[会议](<app://note/a>) \\<a@b.cn>'],
  ['见 ![](images/a.png)', '见 ![](images/a.png)'],
  ['```\n    a\\*b\n```', '```\n    a\\*b\n```'],
])('stores %j so that the note reads the same', (typed, markdown) => {
  expect(typedToMarkdown(typed)).toBe(markdown);
  const { text, write } = markdownToTyped(markdown);
  expect(text).toBe(typed);
  // The text is changed first, so `write` can't pass by returning the Markdown it was made from.
  expect(write(`${typed} 2*3*4`)).toBe(typedToMarkdown(`${typed} 2*3*4`));
});

it.each([
  ['通知\n\n\t各位', '通知\n\n&nbsp;&nbsp;&nbsp;&nbsp;各位'],
  ['小结\n-----\n- 写完报告\n', '小结\n\n-----\n- 写完报告\n'],
])('makes neither code nor a heading of %j', (typed, markdown) => {
  expect(typedToMarkdown(typed)).toBe(markdown);
  // Only `write` is compared, as the typed text need not come back: a tab and four spaces are both
  // stored as four `&nbsp;`.
  expect(markdownToTyped(markdown).write).toBe(typedToMarkdown);
});

it.each([
  ['A组&lt;B组 a < b &amp;lt; &lt;a@b.cn> 2\\*3 \\* 4', 'A组<B组 a < b &lt; <a@b.cn> 2*3 * 4'],
  ['**急** \\$5 和 \\$6 \\~约 [草稿\\] \\\\pc', '**急** $5 和 $6 ~约 [草稿] \\pc'],
  ['见 [https://a.cn/1](<https://a.cn/1>)，问 [a@b.cn](<mailto:a@b.cn>)', '见 https://a.cn/1，问 a@b.cn'],
])('shows %j, as the rich-text editor writes it, as %j', (markdown, typed) => {
  expect(markdownToTyped(markdown)).toEqual({ text: typed, write: typedToMarkdown });
});

// With real emphasis beside escaped asterisks the Markdown is shown unchanged, and `write` adds no
// escapes either.
it('shows as Markdown what nobody can have typed', () => {
  const { text, write } = markdownToTyped('*甲* \\*乙\\*');
  expect([text, write('*甲*')]).toEqual(['*甲* \\*乙\\*', '*甲*']);
});
