/*
 * Pins down which browser tags count as Chinese: "zh" in either case, unless a letter, digit or
 * underscore follows. So "zh-TW" does, "zhx" and "zh_CN" don't.
 */
import { expect, test } from 'vitest';
import { languageOfTag } from './languages';

test.each([
  ['zh', 'zh-CN'],
  ['zh-TW', 'zh-CN'],
  ['ZH-hk', 'zh-CN'],
  ['zhx', 'en-US'],
  ['zh_CN', 'en-US'],
  ['ja-JP', 'en-US'],
  ['', 'en-US'],
])('%j is shown in %s', (tag, language) => expect(languageOfTag(tag)).toBe(language));
