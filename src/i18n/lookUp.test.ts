/*
 * Checks how lookUp finds a text by its dotted key, fills in placeholders, and falls back to the
 * key. The tests share a spy on console.warn, as a lookup that succeeds must stay silent and one
 * that fails must warn exactly once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { lookUp } from './lookUp';

const messages = {
  common: { save: 'Save', saved: 'Saved: {time}, by {name}, at {time}' },
  steps: ['Open', 'Close {name}'],
};

const warn = vi.spyOn(console, 'warn');
// Set before each test, because the reset after each one takes the silent implementation away
// along with the recorded calls.
beforeEach(() => {
  warn.mockImplementation(() => {});
});
afterEach(() => {
  warn.mockReset();
});

// The empty key gives an empty text without a warning, and a placeholder without a value stays as
// written. Dollar signs must come out unchanged, though replaceAll would give them a meaning in a
// plain replacement string.
test.each([
  ['common.save', undefined, 'Save'],
  ['', undefined, ''],
  ['steps.1', { name: 'it' }, 'Close it'],
  ['common.saved', { time: 9 }, 'Saved: 9, by {name}, at 9'],
  // What a value brings in is replaced by a later parameter, never by an earlier one.
  ['common.saved', { time: '{name}', name: 'me' }, 'Saved: me, by me, at me'],
  ['common.saved', { name: '{time}', time: 9 }, 'Saved: 9, by 9, at 9'],
  ['common.saved', { name: 'me', time: 9, other: 1 }, 'Saved: 9, by me, at 9'],
  [
    'common.saved',
    { time: '$$ $& $1 $` \\1', name: "$'" },
    "Saved: $$ $& $1 $` \\1, by $', at $$ $& $1 $` \\1",
  ],
  ['common.save', { returnObjects: true }, 'Save'],
])('%j with %j gives %j', (key, parameters, text) => {
  expect(lookUp(messages, key, parameters)).toBe(text);
  expect(warn).not.toHaveBeenCalled();
});

test('gives lists and namespaces whole when asked to', () => {
  // toBe asks for the very object of the bundle, not for an equal copy.
  expect(lookUp(messages, 'steps', { returnObjects: true })).toBe(messages.steps);
  expect(lookUp(messages, 'common', { returnObjects: true })).toBe(messages.common);
});

// Inherited names such as "constructor" and the non-enumerable "length" of a list don't count as
// messages. "common." splits into "common" and an empty name, which isn't there either. The last
// two keys do exist, but hold no single text.
test.each([
  ['common.missing', 'not found'],
  ['missing.save', 'not found'],
  ['common.save.more', 'not found'],
  ['common.save.length', 'not found'],
  ['common.', 'not found'],
  ['constructor', 'not found'],
  ['common.constructor.name', 'not found'],
  ['common.__proto__', 'not found'],
  ['steps.length', 'not found'],
  ['steps.2', 'not found'],
  ['common', 'is not a string'],
  ['steps', 'is not a string'],
])('%s is shown as it is, with a warning', (key, reason) => {
  expect(lookUp(messages, key)).toBe(key);
  expect(warn).toHaveBeenCalledExactlyOnceWith(
    expect.stringMatching(new RegExp(`^Translation (key|value) ${reason}: ${key}$`)),
  );
});
