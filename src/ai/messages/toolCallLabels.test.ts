/*
 * Checks the text of a tool call's chip, first for calls without a card, then for calls whose card
 * decides.
 */
import { expect, it } from 'vitest';
import { formatToolCallLabel } from './toolCallLabels';

const name = 'create_whiteboard';

// `constructor` is a property that plain objects inherit, so it must be treated as a tool without
// labels.
it.each([
  [name, false, '检查画布中…'],
  [name, true, '画布 ✓'],
  ['schedule_task', false, 'schedule_task…'],
  ['constructor', true, 'constructor ✓'],
])('labels %s (done: %s)', (name, done, label) => {
  expect(formatToolCallLabel({ name, done })).toBe(label);
});

it('says that a call has failed', () => {
  expect(formatToolCallLabel({ name: 'create_note', done: true, error: '磁盘已满' })).toBe('创建笔记 · 失败');
});

// The marker says done in each row, so the running row proves that the card's status outranks it.
it.each([
  [undefined, '画布 · 待确认'],
  ['cancelled', '画布 · 待确认'],
  ['running', '检查画布中…'],
  ['done', '画布 ✓'],
  ['failed', '画布 · 失败'],
  ['dismissed', '画布 · 已忽略'],
  ['superseded', '画布 · 已替代'],
] as const)('follows a card that is %s', (status, label) => {
  const action = { actionId: 'a', name, label: '', summary: '', args: {}, context: null, status };
  expect(formatToolCallLabel({ name, done: true, action })).toBe(label);
});
