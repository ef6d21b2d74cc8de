import { isRecord } from '../../../../common/isRecord';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { findByGivenId, itemsOf, numberOf, textOf } from '../../../utils/givenValues';
import { RepeatUtils } from '../../../utils/repeatUtils';
import { beginSchedule } from '../../todos/schedule';
import { createTask } from '../automation/createTask';
import type { Engine } from '../engine';
import { buildTodoCreateData } from '../tools/handlers/todos/todoColumns';
import { acceptChanges } from '../tools/settingsChanges';

type Settle = (args: ToolArguments, engine: Engine) => ToolArguments | Promise<ToolArguments>;

const SETTLE: Readonly<Record<string, Settle>> = {
  update_settings: async ({ changes }) => ({ changes: await acceptChanges(changes) }),
  create_note: withTexts,
  edit_notes(args, { noteDAO }) {
    const notes = itemsOf(args.edits).map(({ id }) => findByGivenId(noteDAO, id));
    const board = notes.find((note) => note?.note_type === 'whiteboard');
    if (board) throw new Error(`「${board.title}」是画布笔记，不支持批量编辑，请去掉它再调用`);
    return withTexts(args);
  },
  create_todo(args) {
    checkDates([args]);
    return withTexts(withFirstDay(args));
  },
  create_todos(args) {
    if (!Array.isArray(args.todos)) throw new Error('todos 必须是数组，不能是 JSON 文本');
    checkDates(itemsOf(args.todos));
    return withTexts({ ...args, todos: itemsOf(args.todos).map(withFirstDay) });
  },
  add_memory: withTexts,
  update_memory: (args, { optional }) => ({
    ...withTexts(args),
    previous_content: optional.mem0Service?.getContent(numberOf(args.id) ?? 0),
  }),
  schedule_task(args) {
    createTask(args, Date.now());
    return withTexts(args);
  },
};

const TEXTS = new Set(['title', 'content', 'description', 'prompt', 'tags', 'category']);
const LISTS = new Set(['todos', 'subtasks', 'edits']);

/**
 * The arguments as they will be carried out, for the card to show. Throws, with a text for the model, where the call
 * could only fail after the user's yes.
 */
export async function settleArguments(
  name: string,
  args: ToolArguments,
  engine: Engine,
): Promise<ToolArguments> {
  return SETTLE[name]?.(args, engine) ?? args;
}

/** What is written as a text whatever the model gave must also be read as one. */
function withTexts(args: ToolArguments): ToolArguments {
  const entries = Object.entries(args).map(([name, value]) => {
    if (TEXTS.has(name)) return [name, textOf(value)];
    if (!LISTS.has(name) || !Array.isArray(value)) return [name, value];
    return [name, value.map((item) => (isRecord(item) ? withTexts(item) : item))];
  });
  return Object.fromEntries(entries);
}

/** "Each Tuesday" alone doesn't tell the user when it begins. */
function withFirstDay(todo: ToolArguments): ToolArguments {
  if (todo.parent_id) return todo;
  const columns = buildTodoCreateData(todo);
  const { due_date } = beginSchedule(columns);
  return due_date && due_date !== columns.due_date
    ? { ...todo, due_date: RepeatUtils.toLocalNaive(due_date) }
    : todo;
}

function checkDates(todos: readonly ToolArguments[]): void {
  for (const todo of todos) {
    buildTodoCreateData(todo);
    checkDates(itemsOf(todo.subtasks));
  }
}
