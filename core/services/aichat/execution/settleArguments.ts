import { isRecord } from '../../../../common/isRecord';
import { partTags } from '../../../../common/parseTags';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { findByGivenId, itemsOf, numberOf, textOf } from '../../../utils/givenValues';
import { RepeatUtils } from '../../../utils/repeatUtils';
import { expectParent } from '../../todos/expectParent';
import { beginSchedule } from '../../todos/schedule';
import { MAX_INSERT, readCollection } from '../../widgets/calls/data';
import { createTask } from '../automation/createTask';
import type { Engine } from '../engine';
import { refuseMemory } from '../tools/handlers/memories';
import { findParent, findSource } from '../tools/handlers/todos/createLinkedTodos';
import {
  buildTodoCreateData,
  expectRepeat,
  normalizeRepeat,
  readRepeatType,
  toMeantDate,
} from '../tools/handlers/todos/todoColumns';
import { acceptChanges } from '../tools/settingsChanges';
import { HOW_TO_CLEAR } from '../tools/withoutBlanks';
import { withoutWrapping } from '../tools/withoutWrapping';

type Settle = (args: ToolArguments, engine: Engine) => ToolArguments | Promise<ToolArguments>;

const SETTLE: Readonly<Record<string, Settle>> = {
  update_settings: async ({ changes }) => ({ changes: await acceptChanges(changes) }),
  create_note(args) {
    // Missing or null content passes as an empty text, while a list or an object is refused. The
    // next check then wants words in the title or the content.
    expectGiven(typeof (args.content ?? '') !== 'object', 'content 必须是文本');
    expectGiven(hasWords(args.title) || hasWords(args.content), '标题和内容不能为空');
    return withTexts({ ...args, content: withoutWrapping(args.content) });
  },
  edit_notes(args, { noteDAO }) {
    expectGiven(Array.isArray(args.edits), 'edits 必须是数组，不能是 JSON 文本');
    const edits = itemsOf(args.edits).map((edit) => ({ edit, note: findByGivenId(noteDAO, edit.id) }));
    for (const { edit, note } of edits) {
      if (note?.note_type === 'whiteboard')
        throw new Error(`「${note.title}」是画布笔记，不支持批量编辑，请去掉它再调用`);
      const saysSomething = edit.title !== undefined || edit.tags !== undefined;
      // An id without a note is let through here, since the check below asks for just one note
      // that exists: of three edits with one unknown id all are kept, and three unknown ids are
      // refused.
      expectGiven(!note || saysSomething, `「${note?.title}」没有要修改的内容：${HOW_TO_CLEAR}`);
    }
    expectGiven(
      edits.some(({ note }) => note),
      '未找到这些笔记，请先用 search_notes 找到准确的 id',
    );
    return withTexts(args);
  },
  create_todo(args, engine) {
    const todo = readTodo(args);
    expectGiven(hasWords(todo.content), EMPTY_TODO);
    checkTodos(args, [todo], engine);
    return withTexts(withFirstDay(todo));
  },
  create_todos(args, engine) {
    if (!Array.isArray(args.todos)) throw new Error('todos 必须是数组，不能是 JSON 文本');
    const todos = readTodos(args.todos);
    expectGiven(todos.length > 0, EMPTY_TODO);
    checkTodos(args, todos, engine);
    return withTexts({ ...args, todos: todos.map(withFirstDay) });
  },
  add_memory(args) {
    const refusal = refuseMemory(args);
    if (refusal) throw new Error(refusal);
    return withTexts(args);
  },
  update_memory(args, { optional: { mem0Service } }) {
    const previous_content = mem0Service?.getContent(numberOf(args.id) ?? 0);
    // Where the memory service is absent or not available, a missing memory proves nothing, and
    // the call goes on without previous_content being required.
    expectGiven(
      !mem0Service?.isAvailable() || previous_content,
      '未找到这条记忆，请先用 search_memory 找到它的 id',
    );
    expectGiven(hasWords(args.content), '记忆内容不能为空');
    return { ...withTexts(args), previous_content };
  },
  schedule_task(args) {
    // A trial run: what it throws becomes the refusal, and its result isn't used.
    createTask(args, Date.now());
    return withTexts(args);
  },
  cancel_scheduled_task(args, { hooks: { automationScheduler } }) {
    const isTask = automationScheduler?.list().some(({ id }) => id === textOf(args.id));
    // Without a scheduler isTask is undefined and the call passes; just a definite false, from a
    // list that lacks the id, refuses it.
    expectGiven(isTask !== false, '没有找到这个定时任务，请先用 list_scheduled_tasks 查看');
    return args;
  },
  create_widget_instance(args, { optional: { widgetService } }) {
    const widget = widgetService?.dao.getWidget(textOf(args.widget_id));
    // Null means that the widget was looked for and not found. Without a widget service the value
    // is undefined, which passes.
    expectGiven(widget !== null, '组件不存在，请先用 list_widgets 查看');
    return args;
  },
  add_widget_records(args, { optional: { widgetService } }) {
    const instance = widgetService?.dao.getInstance(textOf(args.instance_id));
    expectGiven(instance !== null, '实例不存在，请先用 list_widgets 查看');
    // Undefined here, as without a widget service, so the records are left unchecked.
    if (!instance) return args;
    readCollection(args.collection);
    const records: readonly unknown[] = Array.isArray(args.records) ? args.records : [];
    // The service passes over what is too much, or no record.
    expectGiven(records.length > 0 && records.every(isRecord), 'records 必须是数组，每条是一个对象');
    expectGiven(records.length <= MAX_INSERT, `单次最多写入 ${MAX_INSERT} 条记录`);
    return args;
  },
};

const TEXTS = new Set(['title', 'content', 'description', 'prompt', 'category']);
const LISTS = new Set(['todos', 'subtasks', 'edits']);
const EMPTY_TODO = '待办内容不能为空';
/** No list shows what stands below a subtask, and it would keep that from being done. */
const ONE_LEVEL = '子任务下面不能再有子任务：请把它们平铺在同一条待办下，或写进 description';

/**
 * The arguments as they will be carried out, for the card to show. Throws, with a text for the model, where the call
 * could only fail after the user's yes.
 */
export async function settleArguments(
  name: string,
  args: ToolArguments,
  engine: Engine,
): Promise<ToolArguments> {
  // A settler that isn't async may throw directly; inside this async function that still reaches
  // the caller as a rejected promise.
  return SETTLE[name]?.(args, engine) ?? args;
}

function expectGiven(isThere: unknown, error: string): void {
  if (!isThere) throw new Error(error);
}

function hasWords(value: unknown): boolean {
  return textOf(value).trim() !== '';
}

/** What is written as a text whatever the model gave must also be read as one. */
function withTexts(args: ToolArguments): ToolArguments {
  const entries = Object.entries(args).map(([name, value]) => {
    if (name === 'tags') return [name, textOf(partTags(value))];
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

/** Those without words are never stored, so that a card would count too many. */
function readTodos(given: readonly unknown[]): ToolArguments[] {
  // Works together with readTodo, which calls it for subtasks, so blank ones are dropped at each
  // depth.
  return given.map(readTodo).filter(({ content }) => hasWords(content));
}

/** Models also write a todo as a mere text. */
function readTodo(given: unknown): ToolArguments {
  if (!isRecord(given)) return typeof given === 'string' ? { content: given } : {};
  // The title stands in just when content is undefined: { title: 'Milk' } gets the content 'Milk',
  // while { title: 'Milk', content: '' } stays without words.
  const { due_date, subtasks, content = given.title } = given;
  const todo = { ...given, repeat_type: readRepeatType(given.repeat_type) };
  expectRepeat(todo);
  const { repeat_type, repeat_interval, repeat_days } = normalizeRepeat(todo);
  expectGiven(!subtasks || Array.isArray(subtasks), 'subtasks 必须是数组');
  // The given fields come first, so the normalized ones replace them. Repeat columns are added
  // just when repeat_type was given, and a due_date that is no text stays untouched.
  return {
    ...given,
    content,
    ...(given.repeat_type !== undefined && { repeat_type, repeat_interval, repeat_days }),
    ...(typeof due_date === 'string' && { due_date: toMeantDate(due_date) }),
    ...(Array.isArray(subtasks) && { subtasks: readTodos(subtasks) }),
  };
}

function checkTodos(args: ToolArguments, todos: readonly ToolArguments[], engine: Engine): void {
  // Called for what it throws on a bad source note; the note itself isn't needed here.
  findSource(args, engine.noteDAO);
  for (const todo of todos) {
    const parent = findParent(todo, engine.todoDAO);
    expectParent(engine.todoDAO, parent?.sync_id);
    const steps = itemsOf(todo.subtasks);
    const deep = parent ? steps : steps.flatMap(({ subtasks }) => itemsOf(subtasks));
    expectGiven(deep.length === 0, ONE_LEVEL);
    for (const item of [todo, ...steps]) buildTodoCreateData(item);
  }
}
