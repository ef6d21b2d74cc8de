/*
 * Checks how keepOthersTexts joins a change with what is stored by now, and what it leaves alone
 * when nothing says what the writer had read.
 */
import { expect, it } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { keepOthersTexts } from './mergeTexts';

it.each([
  ['description', 'a\nb\nc', 'A\nb\nc', 'a\nb\nC', 'A\nb\nC'],
  ['description', 'a', 'a\nmine', 'a\ntheirs', 'a\ntheirs\nmine'],
  ['description', '', 'mine', 'theirs', 'theirs\nmine'],
  ['description', 'a\nb', 'mine', 'theirs', 'theirs\nmine'],
  ['description', 'a\nb', 'a\nb\nc', 'a\nb\nc\nd', 'a\nb\nc\nd'],
  ['description', 'a\nb\nc', 'a\nc', 'a\nb\nc\nd', 'a\nc\nd'],
  ['description', 'a', 'mine', 'a', 'mine'],
  ['content', '交报告', '周四交报告', '周五交报告', '周五交报告 / 周四交报告'],
  ['content', '交报告', '周四交报告', '周五交报告 / 周四交报告', '周五交报告 / 周四交报告'],
  ['tags', 'a,b', 'a,c', 'a,b,d', 'a,d,c'],
] as const)('joins two changes of the %s %j: %j and %j', (name, read, mine, theirs, both) => {
  const stored = todoRecord({ id: 1, [name]: theirs });
  // The stored text counts as the earlier change, so where both added something, theirs stands
  // before mine.
  expect(keepOthersTexts({ [name]: mine }, { [name]: read }, stored)).toEqual({ [name]: both });
});

it('writes what it is given where nobody says what it replaces', () => {
  const changes = { content: 'mine', is_urgent: 1 } as const;
  // The base names only `description`, which isn't changed, so `content` replaces the stored words
  // unjoined.
  expect(keepOthersTexts(changes, { description: 'read' }, todoRecord({ id: 1, content: 'theirs' }))).toEqual(
    changes,
  );
});
