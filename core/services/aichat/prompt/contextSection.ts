/*
 * Writes a context package as a Markdown section for the system prompt. Each part has its own
 * describing function, which reads loosely typed fields and puts fallbacks or nothing in place of
 * missing ones. Parts that come out empty are dropped, and the rest are joined in a fixed order
 * with the task instruction last. Lists are cut by count and long texts by length, so that the
 * section stays bounded in those places whatever a page sends.
 */
import { cutText } from '../../../../common/cutText';
import { isRecord } from '../../../../common/isRecord';
import type { ContextPackage } from '../../../../common/types/ai/contextPackage';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { itemsOf, textOf } from '../../../utils/givenValues';
import { CURRENT_NOTE_INLINE_CHARS, CURRENT_NOTE_MAX_CHARS } from '../constants';
import { changeOnUsersClock, onUsersClock } from '../utils/onUsersClock';
import { previewLongText } from './noteSummary';

/** A package comes from a page or a plugin, so any field may be missing or of another kind. */
type Fields = ToolArguments;

const INTRODUCTION =
  '以下内容是根据当前场景和问题自动检索并注入的。回答时优先引用它们；用到相关笔记或长期记忆时，注明来源的标题、ID 或“长期记忆”。要有时间意识：最近修改的信息更可信，较旧的信息要提示可能已经过时，不要把已过期的待办当成未来的计划。长期记忆代表稳定的偏好和事实，但与用户此刻在对话中所说的不一致时，以用户所说的为准。';

const MOST_TODOS = 8;
/** Or the model would take them for all. */
const MORE_TODOS = `（只列出 ${MOST_TODOS} 条，可能还有更多）`;

const MIDDLE_LEFT_OUT =
  '⚠️ 内容已省略中段。如需查看具体段落，调用 read_current_note(start_line, line_count) 或 search_in_current_note(query)。';

/** What the model is told of the user's surroundings, to be appended to the system prompt. Empty when there is nothing. */
export function buildContextSection(
  context?: { readonly [Part in keyof ContextPackage]?: unknown } | null,
): string {
  const { location, currentNote, relatedNotes, todayTodos, memories, taskInstruction } = context ?? {};
  const sections = [
    isRecord(location) ? describeLocation(location) : '',
    isRecord(currentNote) ? describeCurrentNote(currentNote) : '',
    numbered('### 相关笔记候选', itemsOf(relatedNotes).slice(0, 6).map(describeRelatedNote)),
    numbered(
      `### 今日/近期待办${itemsOf(todayTodos).length < MOST_TODOS ? '' : MORE_TODOS}`,
      itemsOf(todayTodos).slice(0, MOST_TODOS).map(describeTodo),
    ),
    numbered('### 相关长期记忆', itemsOf(memories).slice(0, 8).map(describeMemory)),
    textOf(taskInstruction),
  ].filter(Boolean);
  // Without this the introduction would go out alone, speaking of content that is not there.
  if (sections.length === 0) return '';
  // Begins with a blank line, so it can follow the system prompt directly.
  return `\n\n## 本次对话自动上下文\n${INTRODUCTION}\n\n${sections.join('\n\n')}`;
}

/**
 * Without a label nothing is said, even when a note is open.
 */
function describeLocation({ label, noteOpen }: Fields): string {
  if (!label) return '';
  const state = noteOpen
    ? '正在查看下面的笔记。'
    : '没有打开任何笔记。不要说用户正在查看或已经打开了某篇笔记；需要笔记内容时，先询问或搜索。';
  return `### 用户当前位置\n${label}页面，${state}`;
}

function describeCurrentNote(note: Fields): string {
  const type = textOf(note.note_type) || 'markdown';
  const content = textOf(note.content);
  // A missing id or title gets a fallback text; the other facts lose their line when empty. The id
  // uses ??, so 0 is kept as an id.
  const facts = [
    ['ID', note.id ?? '未知'],
    ['标题', note.title || '未命名'],
    ['类型', type],
    ['时间', note.timeLabel],
    ['时效性', note.stalenessLabel],
    ['最近修改', changeOnUsersClock(textOf(note.updated_at))],
    ['标签', note.tags],
  ];
  // A whiteboard never becomes a preview; it is cut at the larger limit instead. Other notes stay
  // whole up to and including the inline limit.
  const isWhole = type === 'whiteboard' || content.length <= CURRENT_NOTE_INLINE_CHARS;
  // Only an explicit false makes it a note viewed earlier; without the field it counts as the
  // current one.
  return [
    note.visible === false ? '### 最近查看的笔记（用户此刻没有打开，仅供参考）' : '### 当前笔记',
    ...facts.filter(([, value]) => textOf(value) !== '').map(([name, value]) => `${name}: ${textOf(value)}`),
    ...(isWhole ? ['内容:', excerpt(content, CURRENT_NOTE_MAX_CHARS)] : describeLongText(content)),
  ].join('\n');
}

function describeLongText(content: string): string[] {
  const preview = previewLongText(content, { headLines: 80, tailLines: 40 });
  const outline = preview.outline.map(({ line, level, text }) => `  L${line}  ${'#'.repeat(level)} ${text}`);
  return [
    `规模: ${preview.total_lines} 行 / 约 ${preview.total_chars} 字符`,
    ...(outline.length > 0 ? ['目录大纲:', ...outline] : []),
    `开头预览（前 ${preview.preview_head_lines} 行）:`,
    preview.preview_head,
    `结尾预览（后 ${preview.preview_tail_lines} 行）:`,
    preview.preview_tail,
    MIDDLE_LEFT_OUT,
  ];
}

function describeRelatedNote(note: Fields): string {
  // Gives "去年，可能过时" with both labels, or "时间未知" with neither.
  const age = [note.timeLabel || '时间未知', note.stalenessLabel].filter(Boolean).join('，');
  // Falls back to the content when there is no excerpt.
  return `[#${textOf(note.id)}] ${note.title || '未命名'}（${age}）：${excerpt(note.excerpt || note.content, 360)}`;
}

function describeTodo({ id, content, due_date, timeLabel, isOverdue }: Fields): string {
  // Used only beside a due date, so an overdue mark without a date is not shown. The page's own
  // label goes before the overdue mark.
  const label = timeLabel || (isOverdue ? '已过期' : '有截止日期');
  return `[#${textOf(id)}] ${textOf(content)}${due_date ? `（截止: ${onUsersClock(textOf(due_date))}，${label}）` : ''}`;
}

/**
 * The score is tested by its type and not its truth, so that 0 is shown; 0.456 becomes 46%.
 */
function describeMemory({ memory_layer, content, stalenessLabel, score }: Fields): string {
  return [
    memory_layer ? `[${memory_layer}] ` : '',
    excerpt(content, 260),
    stalenessLabel ? `（${stalenessLabel}）` : '',
    typeof score === 'number' ? ` · 相关度 ${Math.round(score * 100)}%` : '',
  ].join('');
}

/**
 * An empty list loses its heading too, and with it the whole part.
 */
function numbered(heading: string, lines: readonly string[]): string {
  return lines.length === 0
    ? ''
    : [heading, ...lines.map((line, index) => `${index + 1}. ${line}`)].join('\n');
}

function excerpt(value: unknown, most: number): string {
  // Trimmed before cutting, so blanks at the start do not use up the limit.
  return cutText(textOf(value).trim(), most);
}
