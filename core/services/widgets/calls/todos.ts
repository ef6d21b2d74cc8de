import { dueDay, localDay } from '../../../../common/dueDay';
import { parseTags } from '../../../../common/parseTags';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { numberOf, textOf, wholeNumber } from '../../../utils/givenValues';
import type { TodosForPrograms } from '../../todos/TodoService';
import { orNotFound } from '../WidgetError';
import { readTodoFields } from './todoFields';
import type { Params, RuntimeContext, WidgetCall, WidgetCalls } from './types';

export const todoCalls: WidgetCalls = {
  'todos.list': {
    asks: 'data',
    permission: 'todos:read',
    run: (params, { scopeId }, { todoService }) => {
      const todos = list(params, todoService);
      todoService.readTodos.remember(scopeId, todos);
      return todos;
    },
  },
  'todos.create': writing(create),
  'todos.update': writing((params, todos, { manifest, scopeId }) => {
    const todo = update(params, todos, scopeId);
    // A change of nothing would otherwise read every todo.
    return manifest.permissions.includes('todos:read') ? todo : { id: todo.id, sync_id: todo.sync_id };
  }),
};

/** The todo service leaves it to its callers to announce a change. */
function writing(
  write: (params: Params, todos: TodosForPrograms, caller: RuntimeContext) => Partial<TodoRecord>,
): WidgetCall {
  return {
    permission: 'todos:write',
    // The event follows the write, so a write that throws announces nothing, and listeners that
    // query again find the new state.
    run: (params, caller, { todoService, events }) => {
      const todo = write(params, todoService, caller);
      events.todosChanged();
      return todo;
    },
  };
}

/** How many todos a widget gets at once. */
export const LISTED_TODOS = { fallback: 200, max: 1000 } as const;

function list({ filter, tag, limit }: Params, todos: TodosForPrograms): TodoRecord[] {
  // The user's local day, taken once so that the whole list is measured against the same day even
  // around midnight.
  const today = localDay(new Date());
  return todos
    .getAllTodos({ includeCompleted: filter !== 'pending' })
    .filter((todo) => filter !== 'completed' || todo.is_completed)
    .filter((todo) => filter !== 'today' || dueDay(todo.due_date) === today)
    .filter((todo) => !tag || parseTags(todo.tags).includes(textOf(tag)))
    .slice(0, wholeNumber(limit, LISTED_TODOS));
}

function create(params: Params, todos: TodosForPrograms, { scopeId }: RuntimeContext): TodoRecord {
  const fields = readTodoFields(params);
  return todos.createTodoFor(scopeId, { ...fields, content: fields.content ?? '' });
}

function update({ id: givenId, ...changes }: Params, todos: TodosForPrograms, scopeId: string): TodoRecord {
  const id = numberOf(givenId) ?? 0;
  const { is_completed } = changes;
  // Only a lone boolean is_completed goes on to the toggle. { is_completed: true, content: 'x' }
  // and { is_completed: 1 } are both written as plain fields here.
  if (Object.keys(changes).length > 1 || typeof is_completed !== 'boolean') {
    return todos.updateTodoFor(scopeId, id, readTodoFields(changes));
  }

  // Through the toggle, which knows how a repeating todo is done for today.
  orNotFound(todos.getTodoById(id), '待办不存在');
  return todos.toggleTodoFor(scopeId, id, is_completed);
}
