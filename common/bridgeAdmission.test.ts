/*
 * Pins which channel names the two admission checks let through, using refused names that miss an
 * admitted one by case, beginning or type.
 */
import { expect, test } from 'vitest';
import {
  INVOKE_ALLOWED_PREFIXES,
  INVOKE_ALLOWLIST,
  isEventAdmitted,
  isRequestAdmitted,
} from './bridgeAdmission';

// `AdmittedChannel` is built from the prefixes alone, so a listed name outside them would pass at
// run time and still be missing from the type.
test('every listed channel also has an admitted prefix', () => {
  expect(INVOKE_ALLOWLIST.size).toBe(31);
  const strangers = [...INVOKE_ALLOWLIST].filter(
    (channel) => !INVOKE_ALLOWED_PREFIXES.some((prefix) => channel.startsWith(prefix)),
  );
  expect(strangers).toEqual([]);
});

test.each([
  ['todo:toggleComplete', true],
  ['todo:getSubtasks', true],
  ['google-calendar:complete-auth', true],
  ['system:get-version', false],
  ['window:minimize', false],
  ['Note:create', false],
  ['my-note:create', false],
  ['note', false],
  [42, false],
  [['note:create'], false],
])('a request on %j is admitted: %s', (channel, isAdmitted) => {
  expect(isRequestAdmitted(channel)).toBe(isAdmitted);
});

test.each([
  ['todo:changed', true],
  ['quick-input', true],
  ['obsidian-import-started', true],
  ['obsidian-Import-started', false],
  ['obsidian-', false],
  ['obsidian-import\n', false],
  ['my-obsidian-import', false],
  ['note:created', false],
  [undefined, false],
])('the event %j is admitted: %s', (channel, isAdmitted) => {
  expect(isEventAdmitted(channel)).toBe(isAdmitted);
});
