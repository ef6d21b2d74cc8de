/*
 * Describes to the model how it can schedule, list and cancel tasks; the keys are the names by
 * which it calls the tools. The choices for `repeat` are the keys of the same table that gives the
 * answers their labels.
 */
import { REPEAT_LABELS } from '../../../../../common/chat/repeatLabels';
import { choice, fields, text } from './parameters';

/**
 * `repeat` is left out of the required names because its description promises `once` as the
 * default.
 */
export const AUTOMATION_TOOLS = {
  schedule_task: {
    description:
      '给你自己安排一个定时任务：到时间后，应用会自动发起一轮对话，由你按 prompt 去做（例如每天早上把当天的待办和日程整理成简报），完成后通知用户。会生成确认卡。',
    parameters: fields(
      {
        title: text('简短的任务名，如“晨间简报”'),
        prompt: text('到时间后要做的事，写成你能独立完成的完整指令'),
        at: text('第一次执行的本地时间，如 2026-11-09T08:00'),
        repeat: choice(
          Object.keys(REPEAT_LABELS),
          '重复方式，默认 once（只执行一次）；weekdays 是每个工作日',
        ),
      },
      ['title', 'prompt', 'at'],
    ),
  },
  list_scheduled_tasks: {
    description: '列出已安排的定时任务：id、内容、重复方式、下次执行时间和上次的结果。',
    parameters: fields(),
  },
  cancel_scheduled_task: {
    description: '取消一个定时任务，会生成确认卡。',
    parameters: fields({ id: text('任务 id，先用 list_scheduled_tasks 查到') }, ['id']),
  },
};
