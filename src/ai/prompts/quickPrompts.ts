/*
 * Holds the default quick prompts for general chats, for notes and for planning. Welcome picks the
 * list by scope, and useQuickPrompts shows it until the user's first change stores a list of their
 * own. The label is what a chip shows, and the prompt is what a click on it passes on.
 */
import type { QuickPrompt } from '../../store/usePrefsStore';

/**
 * Changing a prompt's text has an effect on stored lists: a copy with the old text no longer
 * matches a default, so it counts as the user's own and is asked about before it is deleted.
 */
export const GENERAL_QUICK_PROMPTS: readonly QuickPrompt[] = [
  {
    id: 'general-0',
    label: '整理标题',
    prompt:
      '帮我润色并统一最近笔记的标题。请先搜索最近的笔记，找出缺少标题、表意含糊或风格不一致的，再把所有修改放进一次批量编辑里让我确认，不要改动正文。',
  },
  {
    id: 'general-1',
    label: '整理标签',
    prompt:
      '帮我补充并统一最近笔记的标签。请先搜索最近的笔记，尽量沿用已有标签，合并意思相近的写法，再把所有修改放进一次批量编辑里让我确认，不要改动正文。',
  },
  {
    id: 'general-2',
    label: '生成日报',
    prompt:
      '根据我今天的笔记和待办写一份工作日报，分为“今日完成”“进展情况”“明日计划”三部分。只写有记录可查的内容，语言简洁。',
  },
  {
    id: 'general-3',
    label: '写部小说',
    prompt: '我想写一部小说。请先和我确认题材、主角和主要情节，确认之后再规划章节，并逐章写出来。',
  },
];

/**
 * The ids must differ within a list, since saving and deleting go by them. Chips appear in this
 * order.
 */
export const NOTE_QUICK_PROMPTS: readonly QuickPrompt[] = [
  {
    id: 'summarize',
    label: '总结当前笔记',
    prompt: '请阅读当前笔记，先用一句话概括主旨，再分条列出要点和结论。',
  },
  {
    id: 'next-step',
    label: '下一步建议',
    prompt: '根据当前笔记的内容，给我三个具体、马上能着手的下一步行动，并各用一句话说明理由。',
  },
  {
    id: 'extract-todos',
    label: '提取待办',
    prompt:
      '从当前笔记里提取需要完成的事项，按优先级从高到低整理成待办让我确认；笔记里写明了时间的，请带上截止日期。',
  },
  {
    id: 'related',
    label: '关联内容',
    prompt: '找出和当前笔记最相关的笔记、待办和记忆，逐条说明它们为什么相关。',
  },
];

export const PLANNING_QUICK_PROMPTS: readonly QuickPrompt[] = [
  {
    id: 'plan-today',
    label: '规划今天',
    prompt:
      '查看我今天的和已经逾期的待办，按重要程度、紧急程度和截止时间排出今天的执行顺序。如果需要调整待办，请先列出来让我确认。',
  },
  {
    id: 'break-down-goal',
    label: '拆解目标',
    prompt:
      '我想拆解一个目标。请先问清楚目标是什么、期限到哪天、有哪些限制，再分阶段创建带优先级和截止日期的待办。',
  },
  {
    id: 'plan-week',
    label: '安排本周',
    prompt:
      '根据我还没完成的待办，排一份切实可行的本周计划，并指出时间冲突和已经逾期的事项。等我确认之后再更新待办。',
  },
  {
    id: 'clean-backlog',
    label: '整理积压',
    prompt:
      '检查我还没完成的待办，找出重复的、逾期很久的、描述含糊的和优先级不合理的，逐条建议保留、拆分、推迟还是删除，并说明理由。',
  },
];
