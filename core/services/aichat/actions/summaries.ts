/*
 * Turns a write tool's arguments into one Chinese sentence for its card. summarizeAction picks the
 * entry for the tool name, and the longer cases go to describe functions that join optional
 * fragments, left empty when there is nothing to say. Text, lists and numbers are read with
 * textOf, itemsOf and numberOf before they are printed or counted. A note edit can also use a
 * preview, which says how much would change.
 */
import { format } from 'date-fns';
import { describeSourceNote, quoteRecord } from '../../../../common/chat/quoteRecord';
import { REPEAT_LABELS } from '../../../../common/chat/repeatLabels';
import { isWriteTool, type WriteToolName } from '../../../../common/chat/toolNames';
import type { NoteEditPreview, ToolArguments } from '../../../../common/types/ai/conversation';
import { itemsOf, numberOf, textOf } from '../../../utils/givenValues';
import { readTime } from '../automation/schedule';
import { summarizeChanges, validateChanges } from '../tools/settingsChanges';

type Summary = (args: ToolArguments, preview?: NoteEditPreview) => string;

/**
 * Keyed by WriteToolName, so a new write tool does not compile without a summary.
 */
const SUMMARIES: Readonly<Record<WriteToolName, Summary>> = {
  update_settings: ({ changes }) => summarizeChanges(validateChanges(changes)),
  create_note: ({ title }) => `创建笔记「${textOf(title || '未命名')}」`,
  edit_note: (args, preview) =>
    describeEdit(args, preview) + (args.title ? `，标题改为「${textOf(args.title)}」` : ''),
  edit_notes: ({ edits }) => `批量编辑 ${itemsOf(edits).length} 条笔记`,
  create_whiteboard: ({ title }) => `创建画布「${textOf(title || '未命名画布')}」`,
  update_whiteboard: (args) => {
    const how = describeCanvasChange(args);
    // An empty description yields an empty string here, which drops the parentheses too.
    return `修改画布${quoteRecord(args.note_title, args.target_note_id || '当前')}${how && `（${how}）`}`;
  },
  create_todo: describeTodo,
  create_todos: describeTodos,
  add_memory: ({ content }) => `保存记忆「${textOf(content).slice(0, 40)}」`,
  update_memory: ({ id, previous_content }) => `更新记忆${quoteRecord(previous_content, id)}`,
  save_document: ({ title, chars }) =>
    `保存长文《${textOf(title || '未命名')}》${chars ? `，约 ${textOf(chars)} 字` : ''}`,
  schedule_task: describeTask,
  cancel_scheduled_task: ({ id, task_title }) =>
    `取消定时任务${task_title ? `「${textOf(task_title)}」` : ` ${textOf(id)}`}`,
  create_widget: ({ widget_name, instruction }) =>
    `生成组件：${textOf(widget_name || instruction).slice(0, 60)}`,
  update_widget: ({ summary, instruction, widget_name }) =>
    `修改组件：${textOf(summary || instruction || widget_name).slice(0, 60)}`,
  create_widget_instance: ({ name }) => `新建实例「${textOf(name || '未命名')}」`,
  add_widget_records: ({ instance_name, records }) =>
    `向实例${instance_name ? `「${textOf(instance_name)}」` : ''}写入 ${itemsOf(records).length} 条数据`,
};

const REPEAT_UNITS = new Map<unknown, string>([
  ['daily', '天'],
  ['weekly', '周'],
  ['monthly', '月'],
  ['yearly', '年'],
]);

/** The one line on a card that says what the user agrees to. */
export function summarizeAction(name: string, args: ToolArguments, preview?: NoteEditPreview): string {
  return isWriteTool(name) ? SUMMARIES[name](args, preview) : name;
}

function describeEdit({ note_title, id }: ToolArguments, preview: NoteEditPreview | undefined): string {
  // Without a preview the extent of the edit is unknown, so only the note is named.
  if (!preview) return `编辑笔记${quoteRecord(note_title, id)}`;
  if (preview.mode === 'rewrite')
    return `改写笔记${quoteRecord(note_title, id)}（变动约 ${preview.changedLines} 行）`;
  return `修改笔记${quoteRecord(note_title, id, `中的 ${preview.total} 处内容`)}`;
}

function describeCanvasChange({ patch, mode, action, canvas, mermaid }: ToolArguments): string {
  if (patch) return '局部修改';
  // mode wins over action: with mode set to anything but replace, an action of replace does not
  // make it a redraw.
  if ((mode || action) === 'replace') return '整张重画';
  return canvas || mermaid ? '追加内容' : textOf(action);
}

function describeTodo(args: ToolArguments): string {
  const unit = REPEAT_UNITS.get(args.repeat_type);
  // An interval of 1 goes unprinted: weekly gives 每周, weekly with 2 gives 每2周. An unknown repeat
  // type drops the phrase, whatever the interval.
  const interval = numberOf(args.repeat_interval) ?? 1;
  return [
    `创建待办「${textOf(args.content || '未命名待办')}」`,
    unit ? `（每${interval > 1 ? interval : ''}${unit}）` : '',
    args.parent_id ? `，作为待办${quoteRecord(args.parent_content, args.parent_id, '的子任务')}` : '',
    describeSourceNote(args, '，'),
    describeSubtasks([args]),
  ].join('');
}

function describeTodos(args: ToolArguments): string {
  const todos = itemsOf(args.todos);
  // Empty for an empty list or a first item without content, and then the part after the colon is
  // left out.
  const first = textOf(todos[0]?.content);
  return [
    `批量创建 ${todos.length} 条待办`,
    describeSubtasks(todos),
    first && `：${first}…`,
    describeSourceNote(args, '；'),
  ].join('');
}

function describeSubtasks(todos: readonly ToolArguments[]): string {
  // A single to-do comes wrapped in an array, so both callers share this count.
  const { length } = todos.flatMap(({ subtasks }) => itemsOf(subtasks));
  return length > 0 ? `，含 ${length} 个子任务` : '';
}

function describeTask({ title, at, repeat }: ToolArguments): string {
  // A time that cannot be read is shown as it was given rather than hidden.
  const time = readTime(at);
  const when = time === null ? textOf(at) : format(time, 'M/d HH:mm');
  // No repeat means once. A kind without a label is printed as it stands.
  const kind = textOf(repeat || 'once');
  const schedule = kind === 'once' ? when : `${REPEAT_LABELS[kind] ?? kind}，从 ${when} 开始`;
  return `定时任务「${textOf(title || '未命名')}」：${schedule}`;
}
