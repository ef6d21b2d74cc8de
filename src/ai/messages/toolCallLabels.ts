/*
 * Turns the state of a tool call into the short text on its chip. The tool's name selects a pair
 * of phrases, and the state picks one of the two and the ending after it. If the call has a card,
 * the card's status decides alone; otherwise the marker's own error and done flags do.
 */
import type { ActionStatus, ToolMarker } from '../../../common/types/ai/conversation';

/**
 * Phrases stand here without ellipsis, tick or other ending, since the formatter adds those.
 */
const TOOL_CALL_LABELS: Readonly<Record<string, readonly [running: string, done: string]>> = {
  read_note: ['读取笔记中', '读取笔记'],
  read_skill: ['加载相关能力中', '已加载相关能力'],
  get_settings: ['读取设置中', '读取设置'],
  update_settings: ['准备修改设置', '修改设置'],
  search_notes: ['搜索笔记中', '搜索笔记'],
  web_search: ['联网搜索中', '联网搜索'],
  get_current_note: ['读取当前笔记中', '读取当前笔记'],
  read_current_note: ['阅读笔记段落中', '阅读笔记段落'],
  read_note_image: ['正在阅读图片', '已阅读图片'],
  search_in_current_note: ['在笔记中搜索中', '笔记内搜索'],
  summarize_current_note_section: ['生成段落摘要中', '段落摘要'],
  create_note: ['创建笔记中', '创建笔记'],
  edit_note: ['编辑笔记中', '编辑笔记'],
  edit_notes: ['批量编辑笔记中', '批量编辑笔记'],
  create_whiteboard: ['检查画布中', '画布'],
  update_whiteboard: ['检查画布中', '修改画布'],
  list_widgets: ['查看组件中', '查看组件'],
  get_widget: ['读取组件中', '读取组件'],
  create_widget: ['准备生成组件', '生成组件'],
  update_widget: ['准备修改组件', '修改组件'],
  write_document: ['写长文中', '写长文'],
  read_whiteboard: ['读取画布中', '读取画布'],
  search_todos: ['搜索待办中', '搜索待办'],
  get_today_todos: ['获取今日待办中', '获取今日待办'],
  create_todo: ['创建待办中', '创建待办'],
  create_todos: ['规划待办中', '规划待办'],
  search_memory: ['搜索记忆中', '搜索记忆'],
  add_memory: ['保存记忆中', '保存记忆'],
  update_memory: ['更新记忆中', '更新记忆'],
  list_memories: ['查看记忆库中', '查看记忆库'],
};

/**
 * Only statuses with an ending of their own are listed; the others fall back to the words for
 * awaiting confirmation.
 */
const CARD_ENDINGS: Partial<Record<ActionStatus, string>> = {
  done: ' ✓',
  failed: ' · 失败',
  dismissed: ' · 已忽略',
  superseded: ' · 已替代',
};

/** The text of a tool call's chip. A tool without labels goes by its name. */
export function formatToolCallLabel({ name, done: isDone, error, action }: ToolMarker): string {
  // The check for an own property keeps a name such as `constructor` from finding an inherited
  // function, which could not be unpacked as a pair.
  const [running, done] = (Object.hasOwn(TOOL_CALL_LABELS, name) && TOOL_CALL_LABELS[name]) || [name, name];
  // Comes before the done check, because a failed call can be marked done as well.
  if (!action && error) return `${done} · 失败`;
  if (!action) return isDone ? `${done} ✓` : `${running}…`;
  if (action.status === 'running') return `${running}…`;
  // A card without a status counts as pending, and `cancelled` also ends up at the fallback.
  return done + (CARD_ENDINGS[action.status ?? 'pending'] ?? ' · 待确认');
}
