/*
 * Shows that a comma inside an array element is refused, while a plain string is split at its
 * commas before the names are checked.
 */
import { expect, it } from 'vitest';
import { validateTagName, validateTags } from './validateTags';

it('checks each name for itself', () => {
  const long = 'x'.repeat(51);
  expect(validateTags(['工作', 'a,b', long])).toEqual({
    valid: false,
    validTags: ['工作'],
    errors: ['标签 "a,b": 标签名称不能包含逗号', `标签 "${long}": 标签名称不能超过50个字符`],
  });
  expect(validateTags('a, b')).toEqual({ valid: true, validTags: ['a', 'b'], errors: [] });
  expect(validateTagName(7)).toEqual({ valid: false, error: '标签名称不能为空' });
});
