/*
 * Feeds small hand-made maps to findFaults and compares the exact fault lines, so no program has
 * to run. Each row sets or deletes one place after the typed words were already added to note 1.
 */
import { expect, it } from 'vitest';
import { findFaults, WORDS } from './judge';

const before = new Map([
  ['note 1', 'former'],
  ['title of note 1', 'One'],
  ['note 2', 'other'],
]);

it.each<[string, [string, string | undefined], string[]]>([
  ['the words are where they belong', ['title of note 1', 'One'], []],
  ['the title was emptied', ['title of note 1', ''], ['title of note 1 was replaced or is gone']],
  ['another note is gone', ['note 2', undefined], ['note 2 was replaced or is gone']],
])('%s', (_, [place, text], faults) => {
  const after = new Map([...before, ['note 1', `former${WORDS}`]]);
  if (text === undefined) after.delete(place);
  else after.set(place, text);
  expect(findFaults({ before, after, wanted: /^note/, former: 'former' })).toEqual(faults);
  // A key that may change what was being written may still change nothing else.
  after.set('note 1', WORDS);
  // `former` is now missing from note 1, which `mayChange` excuses there and nowhere else, so the
  // same faults are expected.
  expect(findFaults({ before, after, wanted: /^note/, former: 'former', mayChange: true })).toEqual(faults);
});
