/*
 * Compares the two language bundles as flat lists of key and text, so that a translation can't
 * lose a key, a placeholder or its wording unnoticed.
 */
import { expect, test } from 'vitest';
import type { Message } from './lookUp';
import { messagesEnUS } from './messagesEnUS';
import { messagesZhCN } from './messagesZhCN';

/** The texts by their dotted keys, in the order of the bundle. */
function textsOf(message: Message, key = ''): readonly (readonly [key: string, text: string])[] {
  if (typeof message === 'string') return [[key, message]];
  // Keys grow on the way down, as in "toolbar.macButtons.close". Object.entries gives the index
  // for a list, so its texts are compared one by one, too.
  return Object.entries(message).flatMap(([name, child]) => textsOf(child, key ? `${key}.${name}` : name));
}

/**
 * Sorted, because languages may put the same placeholders in a different order. One that occurs
 * twice must do so in both.
 */
const placeholdersOf = (text: string) => (text.match(/\{\w+\}/g) ?? []).sort();

/**
 * Only the Chinese bundle has filters; left in, its keys would fail the comparison.
 */
const { filters: _chineseOnly, ...shared } = messagesZhCN;
const chinese = textsOf(shared);
const english = textsOf(messagesEnUS);

test('both languages hold the same keys in the same order', () => {
  expect(english.map(([key]) => key)).toEqual(chinese.map(([key]) => key));
});

test('a text has the same placeholders in both languages', () => {
  const byKey = new Map(english);
  const differing = chinese.filter(
    ([key, text]) => placeholdersOf(text).join() !== placeholdersOf(byKey.get(key) ?? '').join(),
  );
  expect(differing).toEqual([]);
});

test('English texts hold no Chinese, and no text is empty', () => {
  expect(english.filter(([, text]) => /\p{Script=Han}/u.test(text))).toEqual([]);
  expect([...chinese, ...english].filter(([, text]) => text.trim() === '')).toEqual([]);
});
