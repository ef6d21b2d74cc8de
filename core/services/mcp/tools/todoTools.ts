import {
  type NewTodo,
  REPEAT_TYPES,
  type TodoChanges,
  type TodoListOptions,
  type TodoRecord,
} from '../../../../common/types/todos/todo';
import { newTodoRow } from '../../../dao/todos/todoColumns';
import { textOf } from '../../../utils/givenValues';
import { isEnabledSetting } from '../../../utils/isEnabledSetting';
import { flag, number, text } from '../../aichat/tools/definitions/parameters';
import {
  expectRepeat,
  toInterval,
  toMeantDate,
  toWeekdays,
} from '../../aichat/tools/handlers/todos/todoColumns';
import { HOW_TO_CLEAR } from '../../aichat/tools/withoutBlanks';
import { isAhead } from '../../todos/completion';
import { toDueDate, toNewColumns } from '../../todos/normalise';
import type { TodosForPrograms } from '../../todos/TodoService';
import type { McpTool } from '../types';
import { expectText } from './expectText';
import { readChanges } from './readChanges';
import { readSwitches } from './readSwitches';

const ID = number('待办 ID');
const FILTER = { includeCompleted: flag('是否包含已完成的待办') };
const FIELDS = {
  content: text('待办内容'),
  description: text('待办描述'),
  is_important: flag('是否重要'),
  is_urgent: flag('是否紧急'),
};

export const TODO_TOOLS: readonly McpTool[] = [
  {
    name: 'create_todo',
    description: '创建新待办事项（使用艾森豪威尔矩阵：重要性×紧急性）',
    properties: { ...FIELDS, due_date: text('截止日期（ISO 8601 格式）'), tags: text('标签（逗号分隔）') },
    required: ['content'],
    alsoReads: Object.keys(toNewColumns({ content: '-' })),
    run: (todo: NewTodo, { todoService }, client) =>
      announce(todoService, 'todo-created', todoService.createTodoFor(client, settle(todo))),
  },
  {
    name: 'list_todos',
    asks: true,
    description: '列出待办事项',
    properties: FILTER,
    run: ({ includeCompleted }: TodoListOptions, { todoService }, client) => {
      const data = todoService.getAllTodos({ includeCompleted: isEnabledSetting(includeCompleted) });
      todoService.readTodos.remember(client, data);
      return { success: true, data };
    },
  },
  {
    name: 'get_todos_by_quadrant',
    asks: true,
    description: '按四象限（艾森豪威尔矩阵）获取待办事项',
    properties: FILTER,
    run: ({ includeCompleted }: TodoListOptions, { todoService }, client) => {
      const data = todoService.getTodosByQuadrant(isEnabledSetting(includeCompleted));
      todoService.readTodos.remember(client, Object.values(data).flat());
      return { success: true, data };
    },
  },
  {
    name: 'update_todo',
    description: `更新待办事项。${HOW_TO_CLEAR}`,
    properties: { id: ID, ...FIELDS, is_completed: flag('是否完成'), due_date: text('截止日期') },
    required: ['id'],
    alsoReads: Object.keys(newTodoRow({ content: '' }, '')),
    run: ({ id, ...changes }: TodoChanges & { id: number }, { todoService }, client) => {
      // Blank and null fields must go before settle runs, or an empty content that a model merely
      // filled in would be refused as an attempt to clear it.
      const todo = updateTodo(todoService, client, id, settle(readChanges(changes)));
      return announce(todoService, 'todo-updated', todo);
    },
  },
  {
    name: 'toggle_todo_complete',
    description: '切换待办的完成状态',
    properties: { id: ID },
    required: ['id'],
    run: ({ id }: { id: number }, { todoService }, client) => {
      expectBegun(todoService, client, id);
      return announce(todoService, 'todo-updated', todoService.toggleTodoFor(client, id));
    },
  },
];

function updateTodo(todos: TodosForPrograms, client: string, id: number, changes: TodoChanges): TodoRecord {
  if (changes.is_completed && !('due_date' in changes)) expectBegun(todos, client, id);
  return todos.updateTodoFor(client, id, changes);
}

/** A repeating todo can't be done before its day, and would stay as it is. */
function expectBegun(todos: TodosForPrograms, client: string, id: number): void {
  // An unknown id passes here and is left to the service call that follows.
  const todo = todos.getTodoById(id);
  if (todo && isAhead(todo) && todos.readTodos.findWish(client, todo, true))
    throw new Error('下一周期未到，暂不可完成');
}

const SWITCHES = ['is_important', 'is_urgent', 'is_completed'] as const;

/** Models write "tomorrow" for a date, which would be stored. */
function settle<Fields extends TodoChanges | NewTodo>(given: Fields): Fields {
  // The checks below throw before anything is rewritten, and the given object stays as it was,
  // since the result is a new one. Content that is absent passes, because an update may leave it
  // out, while content of spaces alone is refused.
  const fields: TodoChanges = given;
  expectText(fields, ['content', 'description']);
  if (fields.content?.trim() === '') throw new Error('待办事项内容不能为空');
  if (fields.repeat_type && !REPEAT_TYPES.some((known) => known === fields.repeat_type))
    throw new Error(`重复方式无法识别：${fields.repeat_type}。可用的有 ${REPEAT_TYPES.join('、')}`);
  // A whole record can have days that are left from another rule, and a time at midnight that is meant.
  const isRecord = 'sync_id' in fields;
  // The assistant knows no "custom".
  if (fields.repeat_type && fields.repeat_type !== 'custom' && !isRecord) expectRepeat({ ...fields });
  // Monthly ones keep their day of the month there. The due date has it, too.
  const isByDate = /^(?:month|year)ly$/.test(fields.repeat_type ?? '');
  // Fields that were not given add no key, so an update leaves them alone. A monthly rule with
  // repeat_days "1,3" gets empty days, and a weekly one has them read by toWeekdays. For a whole
  // record with a monthly or yearly rule the key is left out here, so the given days stay.
  const repeat = {
    ...(fields.repeat_days !== undefined &&
      !(isByDate && isRecord) && { repeat_days: isByDate ? '' : toWeekdays(fields.repeat_days) }),
    ...(fields.repeat_interval !== undefined && { repeat_interval: toInterval(fields.repeat_interval) }),
  };
  const date = textOf(fields.due_date).trim();
  // If no due date was given this is false, and spreading false adds nothing. Words for a day are
  // only worked out for fields that a model filled in, not for a whole record.
  const due = 'due_date' in fields && { due_date: toDueDate(isRecord ? date : toMeantDate(date)) };
  // The rewritten values are spread after the given ones and so replace them.
  return { ...given, ...readSwitches(fields, SWITCHES), ...due, ...repeat };
}

/** The service leaves that to its callers. In the running program the windows then read the todos anew. */
function announce(todos: TodosForPrograms, event: 'todo-created' | 'todo-updated', todo: TodoRecord) {
  todos.emit(event, todo);
  return { success: true, data: todo };
}
