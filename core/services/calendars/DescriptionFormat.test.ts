/*
 * Checks that descriptions survive the way from Markdown to a calendar's plain text and back, with
 * one converter for the tests.
 */
import { expect, it } from 'vitest';
import { DescriptionFormat } from './DescriptionFormat';

const descriptions = await DescriptionFormat.load();

it.each([
  ['买 2\\*3\\*4 米\n&nbsp;&nbsp;C:\\\\temp', '买 2*3*4 米\n  C:\\temp'],
  ['**急** [会议](app://note/a) \\*', '**急** [会议](app://note/a) \\*'],
])('writes %j as %j, and knows it again', (description, text) => {
  expect(descriptions.write(description)).toBe(text);
  expect(descriptions.read(text, description)).toBe(description);
  // As earlier versions wrote it.
  expect(descriptions.read(description, description)).toBe(description);
});

it('takes a text for Markdown that was written as such, until somebody changes it', () => {
  const mark = descriptions.mark('大杯 *下午*');
  // Without the mark the asterisks would come back escaped, as below, where one changed character
  // makes the mark fail.
  expect(descriptions.read('大杯 *下午*', '', mark)).toBe('大杯 *下午*');
  expect(descriptions.read('小杯 *下午*', '', mark)).toBe('小杯 \\*下午\\*');
  expect(descriptions.mark('大杯 \\*下午\\*')).toBe('');
});

it.each([
  ['李雷 <lilei@corp.cn> 2*3*4', '', '李雷 \\<lilei@corp.cn> 2\\*3\\*4'],
  ['[会议](app://note/a) 带 2*3', '[会议](app://note/a)', '[会议](app://note/a) 带 2\\*3'],
])('reads %j, where the todo said %j', (text, present, description) => {
  expect(descriptions.read(text, present)).toBe(description);
});
