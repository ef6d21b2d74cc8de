/*
 * Checks that a title comes from the first line with content, without its Markdown marks, cut to
 * 40 characters.
 */
import { expect, it } from 'vitest';
import { titleOfReply } from './replyActions';

it.each([
  ['\n \n## 本周安排\r\n正文', '本周安排'],
  ['### \n正文', 'AI 回答'],
  ['#1. **杭州三日游**', '1. 杭州三日游'],
  ['字'.repeat(41), '字'.repeat(40)],
])('titles the note made of %j', (text, title) => {
  expect(titleOfReply(text)).toBe(title);
});
