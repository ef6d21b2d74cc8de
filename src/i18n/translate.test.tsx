/*
 * Checks that a change of language reaches plain calls of translate, the lang attribute of the
 * page and components that use the hook, and that an unknown language leads to the default.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { defaultLanguage } from './languages';
import { messagesEnUS } from './messagesEnUS';
import { messagesZhCN } from './messagesZhCN';
import { setLanguage, translate, useI18n } from './translate';

// The active language belongs to the module and outlives a test. Without a code, setLanguage goes
// back to the default.
afterEach(() => {
  setLanguage();
});

test('texts follow the language of the page at once', () => {
  expect(setLanguage('zh-CN')).toBe(messagesZhCN);
  expect(translate('common.lastSaved', { time: '10:30' })).toBe('上次保存: 10:30');
  expect(document.documentElement.lang).toBe('zh-CN');

  expect(setLanguage('en-US')).toBe(messagesEnUS);
  expect(translate('common.lastSaved', { time: '10:30' })).toBe('Last saved: 10:30');
  expect(document.documentElement.lang).toBe('en-US');
});

test('components are drawn anew in another language', () => {
  setLanguage('zh-CN');
  const { result } = renderHook(useI18n);
  // act lets React finish the new render before the result is read; void keeps the returned bundle
  // from becoming the callback's result.
  act(() => void setLanguage('en-US'));
  expect(result.current).toMatchObject({ language: 'en-US', messages: messagesEnUS });
});

// Codes are compared exactly, so "zh-cn" isn't "zh-CN".
test.each(['fr-FR', 'zh-cn', 'constructor', undefined])(
  '%s is not on offer and gives the default',
  (code) => {
    // Chinese comes first, so that a code which was merely ignored would leave "zh-CN" and fail
    // the test.
    setLanguage('zh-CN');
    setLanguage(code);
    expect(renderHook(useI18n).result.current.language).toBe(defaultLanguage);
    // Were the default Chinese here, the check above would pass without any switch.
    expect(defaultLanguage).toBe('en-US');
  },
);

test('a text that only the other language has is not borrowed', () => {
  // The lookup is meant to fail, and its warning would only clutter the output.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  setLanguage('en-US');
  // @ts-expect-error Only the Chinese bundle has it.
  expect(translate('filters.placeholder.searchNotes')).toBe('filters.placeholder.searchNotes');
});

test('lists come whole', () => {
  expect(translate('proxy.importantNotesList', { returnObjects: true })).toHaveLength(3);
});
