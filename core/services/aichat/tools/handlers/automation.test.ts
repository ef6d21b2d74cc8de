/*
 * Checks what the scheduling tools answer, with a scheduler that returns fixed tasks. Each row is
 * called twice, with the scheduler and without it.
 */
import { expect, test } from 'vitest';
import type { AutomationTask } from '../../../../../common/types/ai/automation';
import { useToolServices } from '../testTools';
import type { TaskScheduler } from '../types';

const { call } = useToolServices();
/**
 * Month 2 is March, counted from 0, and the time is local, which is why the answers read 2026/3/5
 * 08:00:00.
 */
const MORNING = new Date(2026, 2, 5, 8).getTime();
const TASK: AutomationTask = {
  id: 'auto_1',
  title: '简报',
  prompt: '整理待办',
  repeat: 'weekdays',
  nextRunAt: MORNING,
  dayOfMonth: 5,
  createdAt: 0,
  lastRunAt: null,
  lastStatus: null,
};

const automationScheduler: TaskScheduler = {
  // Throws as a scheduler may, to show that the tool turns an exception into an answer.
  add({ title }) {
    if (!title) throw new Error('需要 title（简短的任务名）');
    return TASK;
  },
  // This `nextRunAt` lies beyond the last time a `Date` can hold, so a finished task must get null
  // before anything is formatted.
  list: () => [
    {
      ...TASK,
      finished: true,
      nextRunAt: Number.MAX_SAFE_INTEGER,
      lastRunAt: MORNING,
      lastStatus: 'running',
    },
  ],
  remove: (id) => id === TASK.id,
};

test.each([
  [
    'schedule_task',
    { title: '简报' },
    { task: { repeat: '每个工作日', last_run: null }, message: '已安排「简报」，下次 2026/3/5 08:00:00' },
  ],
  ['schedule_task', {}, { success: false, error: '需要 title（简短的任务名）' }],
  [
    'list_scheduled_tasks',
    {},
    { tasks: [{ next_run: null, last_run: '2026/3/5 08:00:00', last_status: 'running' }] },
  ],
  ['cancel_scheduled_task', { id: 'auto_1' }, { success: true, message: '已取消这个定时任务' }],
  [
    'cancel_scheduled_task',
    { id: 7 },
    { success: false, error: '没有找到定时任务 7，先用 list_scheduled_tasks 查看' },
  ],
])('%s with %j', async (name, args, answer) => {
  // Compares only the fields that a row names.
  expect(await call(name, args, { automationScheduler })).toMatchObject(answer);
  // Even the rows with bad arguments get this answer, so the scheduler is checked before the
  // arguments.
  expect(await call(name, args)).toEqual({ success: false, error: '定时任务服务不可用' });
});
