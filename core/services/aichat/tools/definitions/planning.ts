import { REPEAT_TYPES } from '../handlers/todos/todoColumns';
import { choice, fields, flag, integer, list, number, TAGS, text } from './parameters';

const SOURCE = {
  source_note_id: text('来源笔记的 sync_id 或数据库 id。把笔记内容转成行动项时传入，传之前先读过这篇笔记'),
  embed_in_note: flag('用户要求把任务放回笔记时为 true：会同时在来源笔记末尾插入一份实时待办清单'),
};

/**
 * The callers differ only in their hint for `content`.
 */
function todoFields(content: string) {
  const shared = {
    description: text('补充说明，如地点、注意事项或步骤'),
    due_date: text('截止时间（本地时间），格式 YYYY-MM-DD 或 YYYY-MM-DD HH:mm；用户没有说时间可以不传'),
    is_important: flag('是否重要'),
    is_urgent: flag('是否紧急'),
    tags: TAGS,
  };
  return {
    content: text(content),
    ...shared,
    repeat_type: choice(REPEAT_TYPES, '重复方式。用户说每天、每周、每月或每年时必须设置'),
    repeat_interval: integer('重复间隔，默认 1；例如每两周一次为 2', { minimum: 1, maximum: 365 }),
    repeat_days: text('仅用于每周重复：星期几，用英文逗号分隔，1 是周一、7 是周日，如 "1,3,5"'),
    parent_id: number('已有父待办的 id；给它添加子任务时传入'),
    subtasks: list(fields({ content: text('子任务内容'), ...shared }, ['content']), '这条待办下的子任务'),
  };
}

export const PLANNING_TOOLS = {
  search_todos: {
    description:
      '按关键词和状态搜索待办，结果带有各自的子任务和到期情况。total 是符合条件的总数，列出的可能只是其中一部分。已完成的带有完成时间 completed_at，重复待办带有完成过的日期 completed_on，最近完成的在前。',
    parameters: fields({
      query: text('关键词，匹配内容和说明；不传则不按关键词筛选'),
      status: choice(
        ['all', 'completed', 'pending'],
        '状态：all 全部（默认），completed 已完成，pending 未完成',
      ),
      limit: number('返回条数，默认 10'),
    }),
  },
  get_today_todos: {
    description: '获取今日待办：今天到期的，以及已经过期但还没有完成的。',
    parameters: fields(),
  },
  create_todo: {
    description:
      '创建一条新待办，也可以通过 subtasks 同时在它下面创建多个子任务。会生成确认卡。已有的待办不能用它修改、完成或删除，也不要新建一条来代替。',
    parameters: fields({ ...SOURCE, ...todoFields('待办内容') }, ['content']),
  },
  create_todos: {
    description:
      '批量创建可执行的待办，需要时带上子任务和重复规则，会生成一张确认卡。已有的待办不能用它修改、完成或删除，也不要新建一条来代替。行动项来自笔记时，可以关联来源笔记，并在笔记里插入实时待办清单。数量和日期以用户的要求为准，不要为了凑计划添加事项或日期。',
    parameters: fields(
      {
        ...SOURCE,
        intro: text('用一句话说明整体思路，会在预览里展示给用户'),
        todos: list(fields(todoFields('具体要做什么，10 到 40 个字'), ['content']), '要创建的待办'),
      },
      ['todos'],
    ),
  },
};
