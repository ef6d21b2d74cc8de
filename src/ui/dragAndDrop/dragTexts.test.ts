/*
 * Checks the words on the drag card: its title and subtitle for each kind of item, and the hint
 * about what a release would do.
 */
import { expect, it } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import { dragCardSubtitle, dragCardTitle, dragDropHint } from './dragTexts';

const note = (fields: object) => ({ ...noteRecord({ id: 1, ...fields }), tags: [] });
const whiteboard = (content: string) => note({ note_type: 'whiteboard', content });
/**
 * Makes a whiteboard's content with one element per argument. Deleted ones aren't counted, so
 * false, true, false, false gives 3.
 */
const elements = (...isDeleted: readonly boolean[]) =>
  JSON.stringify({ elements: isDeleted.map((deleted) => ({ type: 'text', isDeleted: deleted })) });
const todo = (fields: object) => todoRecord({ id: 1, ...fields });

it.each([
  ['a titled note', note({ title: '计划', content: '**第一步**' }), '计划', '第一步'],
  [
    'an untitled note',
    note({ title: 'Untitled', content: '一二三四五六七八九 十甲乙丙' }),
    '一二三四五六七八九...',
    '十甲乙丙',
  ],
  ['a note with properties', note({ title: 'a', content: '---\ntag: 日记\n---\nb' }), 'a', 'b'],
  ['a recording', note({ content: '![](audio/1.webm)' }), '', '【语音】'],
  ['an empty note', note({}), '', ''],
  ['a long note', note({ title: 'a', content: 'x'.repeat(51) }), 'a', `${'x'.repeat(50)}...`],
  ['a whiteboard', whiteboard(elements(false, true, false, false)), '画布笔记', '画布笔记 · 3 个元素'],
  ['a damaged whiteboard', whiteboard('{'), '画布笔记', '画布笔记'],
  ['a todo', todo({ content: '买菜', description: 'y'.repeat(31) }), '买菜', 'y'.repeat(30)],
  ['a todo without a text', todo({}), '未命名待办', ''],
  ['several todos', [todo({}), todo({})], '多选待办 (2项)', '拖拽选中项...'],
])('the card names %s', (_, item, title, subtitle) => {
  expect([dragCardTitle(item), dragCardSubtitle(item)]).toEqual([title, subtitle]);
});

// A day goes before the window's edge, and the edge before a quadrant. "soon" can't be read as a
// date, so the hint names no day.
it.each([
  ['note', false, null, '拖动到屏幕边缘创建独立窗口'],
  ['note', true, null, '释放创建独立窗口'],
  ['todo', false, null, '拖到象限调整优先级'],
  ['todo', true, { quadrant: 'urgent_important', calendarDay: null }, '释放并开始专注'],
  ['todo', false, { quadrant: 'urgent_important', calendarDay: null }, '释放设为重要且紧急'],
  ['todo', true, { quadrant: null, calendarDay: '2025-03-07' }, '释放移到 3月7日'],
  ['todo', false, { quadrant: null, calendarDay: 'soon' }, '释放以更改日期'],
] as const)('a %s, at the edge: %s, over %j: %s', (itemType, isNearBoundary, target, hint) => {
  expect(dragDropHint(itemType, isNearBoundary, target)).toBe(hint);
});
