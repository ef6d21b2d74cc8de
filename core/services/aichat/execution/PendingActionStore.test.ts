/*
 * Checks what create puts on a card: the summary line drawn from a tool's arguments, and the
 * review of a new memory against similar ones. The store is used directly, without a chat or a
 * database.
 */
import { expect, it } from 'vitest';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { fakeMemory, foundMemory } from '../testMemory';
import { PendingActionStore } from './PendingActionStore';

const TASK = { title: '简报', at: '2026-11-09T08:00' };

// A patch makes the change partial even beside mode 'replace', and action 'replace' serves where
// mode is absent. A time that cannot be read, such as 明天早上, is shown as it was given.
it.each<[string, ToolArguments, string]>([
  ['create_note', {}, '创建笔记「未命名」'],
  ['edit_note', { id: 12, title: '周报' }, '编辑笔记 #12，标题改为「周报」'],
  ['schedule_task', TASK, '定时任务「简报」：11/9 08:00'],
  ['schedule_task', { ...TASK, repeat: 'weekdays' }, '定时任务「简报」：每个工作日，从 11/9 08:00 开始'],
  ['schedule_task', { at: '明天早上' }, '定时任务「未命名」：明天早上'],
  ['update_whiteboard', { patch: {}, mode: 'replace' }, '修改画布 #当前（局部修改）'],
  ['update_whiteboard', { target_note_id: 3, mermaid: 'x', action: 'replace' }, '修改画布 #3（整张重画）'],
  ['create_todo', { content: '跑步', repeat_type: 'weekly' }, '创建待办「跑步」（每周）'],
  [
    'create_todo',
    { content: '跑步', repeat_type: 'weekly', repeat_interval: '2', parent_id: 5, subtasks: [{}, {}, {}] },
    '创建待办「跑步」（每2周），作为待办 #5 的子任务，含 3 个子任务',
  ],
  [
    'create_todos',
    { todos: [{ content: '买菜', subtasks: [{}] }], source_note_id: 7, embed_in_note: true },
    '批量创建 1 条待办，含 1 个子任务：买菜…；关联笔记 #7并插入待办清单',
  ],
  ['add_widget_records', { records: '不是列表' }, '向实例写入 0 条数据'],
])('sums up %s %j', async (name, args, summary) => {
  expect(await new PendingActionStore().create(name, args)).toMatchObject({ summary });
});

// The scores 0.72 and 0.71 pin the limit between a warning and mere information. A search that
// fails still gives a card, with the reason in its review.
it.each([
  [() => [foundMemory(1, '喜欢茶', { score: 0.72 })], { level: 'warning', candidates: [{ id: 1 }] }],
  [() => [foundMemory(1, '喜欢茶', { score: 0.71 })], { level: 'info' }],
  [() => [], null],
  [() => Promise.reject(new Error('未就绪')), { summary: '相似记忆检查失败：未就绪', candidates: [] }],
])('reviews a new memory against those that resemble it (%#)', async (searchMemories, memoryReview) => {
  const store = new PendingActionStore(() => fakeMemory({ searchMemories }));
  expect(await store.create('add_memory', { content: '爱喝茶' })).toMatchObject({ memoryReview });
});
