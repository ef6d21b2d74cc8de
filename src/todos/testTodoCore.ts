import { addDays } from 'date-fns';
import { localDay } from '../../common/dueDay';
import { todoRecord } from '../../common/testRecords';
import type { TodoRecord } from '../../common/types/todos/todo';
import { startFakeCore } from '../api/fakeCore';
import { isRepeatingTodo, isTodoDoneOnDay } from '../utils/todos/todoDates';
import { getPriorityFromFlags } from '../utils/todos/todoPriority';

type Answers = Parameters<typeof startFakeCore>[0];

const ok = <Data>(data: Data) => ({ success: true, data }) as const;

/** For tests of the todo screens: a core that holds these todos. Repeating ones are daily. */
export function startTodoCore(initial: readonly TodoRecord[], answers: Answers = {}) {
  const todos = new Map(initial.map((todo) => [todo.id, todo]));
  // An unknown id gives a default record rather than a failure, so updating or toggling one adds
  // it to the map.
  const read = (id: number) => todos.get(id) ?? todoRecord({ id });
  const write = (todo: TodoRecord) => {
    todos.set(todo.id, todo);
    return ok(todo);
  };
  const childrenOf = (parents: readonly unknown[]) =>
    [...todos.values()].filter((todo) => parents.includes(todo.parent_todo_id));
  // Title and priority are worked out anew for each answer and not stored, so they follow later
  // changes of the flags and the content.
  const list = () =>
    childrenOf([null]).map((todo) => ({
      ...todo,
      title: todo.content,
      priority: getPriorityFromFlags(todo.is_important, todo.is_urgent),
    }));

  // A new id is one above the highest: 3 and 7 give 8. The extra 0 makes it 1 for an empty map,
  // where `Math.max` would give minus infinity. `answers` are spread last, so a handler of the
  // test replaces the one here.
  const core = startFakeCore({
    'todo:getAll': () => ok(childrenOf([null])),
    'todo:getByPriority': () => ok(list()),
    'todo:getByDueDate': () => ok(list()),
    'todo:getByCreatedAt': () => ok(list()),
    'todo:search': (text) => ok(list().filter(({ content }) => content.includes(text))),
    'todo:getSubtasks': (parent) => ok(childrenOf([parent])),
    'todo:getSubtasksForParents': (parents) => ok(childrenOf(parents)),
    'todo:create': ({ content, parent_todo_id = null }) =>
      write(todoRecord({ id: Math.max(0, ...todos.keys()) + 1, content, parent_todo_id })),
    'todo:update': (id, { content = read(id).content, description = read(id).description }) =>
      write({ ...read(id), content, description }),
    'todo:toggleComplete': (id) => write(toggle(read(id))),
    'todo:delete': (id) => ok(todos.delete(id)),
    'todo:batchDelete': (ids) => {
      for (const id of ids) todos.delete(id);
      return ok(undefined);
    },
    ...answers,
  });
  return { ...core, todos };
}

function toggle(todo: TodoRecord): TodoRecord {
  if (!isRepeatingTodo(todo)) return { ...todo, is_completed: todo.is_completed ? 0 : 1 };
  const now = new Date();
  return isTodoDoneOnDay(todo, now)
    ? { ...todo, completions: '[]', due_date: localDay(now) }
    : { ...todo, completions: JSON.stringify([localDay(now)]), due_date: localDay(addDays(now, 1)) };
}
