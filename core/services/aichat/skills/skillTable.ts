import { type ToolName, WIDGET_TOOL_NAMES } from '../../../../common/chat/toolNames';
import type { ToolDefinition } from '../../llm/types';

interface Skill {
  readonly title: string;
  /** All that the model knows of the skill before it reads it. */
  readonly description: string;
  readonly tools: readonly ToolName[];
}

/** Tools come in groups with instructions, so that a request carries only those that its task needs. */
export const SKILLS = {
  notes: {
    title: '笔记',
    description: '搜索、按段阅读、创建、局部修改和批量整理笔记',
    tools: [
      'search_notes',
      'read_note',
      'get_current_note',
      'read_current_note',
      'read_note_image',
      'search_in_current_note',
      'summarize_current_note_section',
      'create_note',
      'edit_note',
      'edit_notes',
    ],
  },
  planning: {
    title: '待办与规划',
    description: '查询日程、拆解目标、创建待办；从笔记提取行动项并嵌入实时清单',
    tools: ['search_todos', 'get_today_todos', 'create_todo', 'create_todos'],
  },
  canvas: {
    title: '画布',
    description: '直接写出画布内容：数据看板、流程图、思维导图、时间线、海报等；读取和局部修改已有画布',
    tools: ['read_whiteboard', 'create_whiteboard', 'update_whiteboard'],
  },
  widgets: {
    title: '组件',
    description: '直接编写交互小应用（追踪器、仪表盘、工具、小游戏等）、修改组件、创建实例与录入数据',
    tools: WIDGET_TOOL_NAMES,
  },
  writing: {
    title: '长文写作',
    description: '多章节报告、方案、教程、小说等长文，分段直接写正文并保存为笔记',
    tools: ['write_document'],
  },
  memory: {
    title: '长期记忆',
    description: '检索用户偏好和背景，按明确要求记住或更正信息',
    tools: ['search_memory', 'add_memory', 'update_memory', 'list_memories'],
  },
  settings: {
    title: '应用设置',
    description: '查看和调整主题、排版、显示偏好、历史快照等设置',
    tools: ['get_settings', 'update_settings'],
  },
  automation: {
    title: '定时任务',
    description: '安排未来某个时间由你主动去做的事（每日简报、定期复盘、到期检查），查看和取消',
    tools: ['schedule_task', 'list_scheduled_tasks', 'cancel_scheduled_task'],
  },
  web: {
    title: '联网检索',
    description: '查找实时信息与来源',
    tools: ['web_search'],
  },
} satisfies Record<string, Skill>;

export type SkillId = keyof typeof SKILLS;

/** The one tool that is always on offer. */
export const READ_SKILL: ToolDefinition = {
  type: 'function',
  function: {
    name: 'read_skill',
    description:
      '按需读取一个技能的操作说明，并开放该技能的工具（下一轮即可调用）。只选择当前任务需要的技能；现有上下文已经足以回答时，不必调用。',
    parameters: {
      type: 'object',
      properties: {
        skill: { type: 'string', enum: Object.keys(SKILLS), description: '能力目录中的技能 id' },
      },
      required: ['skill'],
      additionalProperties: false,
    },
  },
};

export function isSkillId(id: unknown): id is SkillId {
  return typeof id === 'string' && Object.hasOwn(SKILLS, id);
}

/** Skills that are switched off stand here too: reading one tells the model what to say to the user. */
export function getSkillDirectory(): string {
  return Object.entries(SKILLS)
    .map(([id, { title, description }]) => `- ${id}（${title}）：${description}`)
    .join('\n');
}
