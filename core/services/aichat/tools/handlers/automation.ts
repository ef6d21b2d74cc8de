/*
 * Carries out the scheduling tools by handing them to the scheduler and wording its results for
 * the model. The scheduler is an optional service, so each tool first checks that it is there.
 * Tasks pass through one function that turns labels and times into readable text, whether they
 * were just added or are listed.
 */
import { REPEAT_LABELS } from '../../../../../common/chat/repeatLabels';
import { errorMessage } from '../../../../../common/errorMessage';
import type { AutomationTask } from '../../../../../common/types/ai/automation';
import { textOf } from '../../../../utils/givenValues';
import { chineseDateTime } from '../../utils/chineseTime';
import type { Tools } from '../types';

const UNAVAILABLE = { success: false, error: '定时任务服务不可用' };

export const automationTools: Tools = {
  schedule_task(args, { automationScheduler }) {
    if (!automationScheduler) return UNAVAILABLE;
    try {
      // The arguments go on unchecked: `add` throws when it refuses them, and its message reaches
      // the model, which can then correct the call.
      const task = describeTask(automationScheduler.add(args));
      return { success: true, task, message: `已安排「${task.title}」，下次 ${task.next_run}` };
    } catch (error) {
      return { success: false, error: errorMessage(error) };
    }
  },

  list_scheduled_tasks(_args, { automationScheduler }) {
    return automationScheduler ? { tasks: automationScheduler.list().map(describeTask) } : UNAVAILABLE;
  },

  cancel_scheduled_task(args, { automationScheduler }) {
    if (!automationScheduler) return UNAVAILABLE;
    // The id is made text for the lookup and the message, so a model may also send 7 as a number.
    const id = textOf(args.id);
    // `remove` reports whether there was such a task, so an unknown id is told apart from a
    // cancelled one.
    if (automationScheduler.remove(id)) return { success: true, message: '已取消这个定时任务' };
    return { success: false, error: `没有找到定时任务 ${id}，先用 list_scheduled_tasks 查看` };
  },
};

function describeTask({
  id,
  title,
  prompt,
  repeat,
  finished,
  nextRunAt,
  lastRunAt,
  lastStatus,
}: AutomationTask) {
  // A finished task has no next run, whatever `nextRunAt` holds. The nulls keep their keys in the
  // JSON, where undefined would vanish. A repeat value without a label is shown as it is.
  return {
    id,
    title,
    prompt,
    repeat: REPEAT_LABELS[repeat] ?? repeat,
    next_run: finished ? null : chineseDateTime(nextRunAt),
    last_run: lastRunAt ? chineseDateTime(lastRunAt) : null,
    last_status: lastStatus ?? null,
  };
}
