/*
 * Sorts tag names into accepted ones and error messages. The input is split by `parseTags`, then
 * each name is checked alone, so a bad one does not cost the others.
 */
import { parseTags } from './parseTags';

const MAX_LENGTH = 50;

type TagNameCheck =
  { readonly valid: true; readonly tagName: string } | { readonly valid: false; readonly error: string };

interface TagsCheck {
  readonly valid: boolean;
  readonly validTags: readonly string[];
  readonly errors: readonly string[];
}

export function validateTagName(name: unknown): TagNameCheck {
  const tagName = typeof name === 'string' ? name.trim() : '';
  if (tagName === '') return { valid: false, error: '标签名称不能为空' };
  // Counts UTF-16 units after trimming: 50 pass, 51 fail, and an emoji takes at least two.
  if (tagName.length > MAX_LENGTH) return { valid: false, error: `标签名称不能超过${MAX_LENGTH}个字符` };
  if (tagName.includes(',')) return { valid: false, error: '标签名称不能包含逗号' };
  return { valid: true, tagName };
}

export function validateTags(tags: unknown): TagsCheck {
  const validTags: string[] = [];
  const errors: string[] = [];
  for (const name of parseTags(tags)) {
    const check = validateTagName(name);
    if (check.valid) validTags.push(check.tagName);
    else errors.push(`标签 "${name}": ${check.error}`);
  }
  return { valid: errors.length === 0, validTags, errors };
}
