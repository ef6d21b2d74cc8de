import type { HandlerSignature, RequestChannel } from '../../../common/bridge';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { AnyHandler, ChannelRegistry, Sender } from '../../shell';
import { validateArray, validateObject } from '../../utils/ipcValidator';
import { attempt, attemptData } from '../attempt';
import type { TagService } from '../tags/TagService';
// biome-ignore lint/suspicious/noImportCycles: the service registers its channels itself.
import type { TodoService } from './TodoService';

/**
 * A union of answers is taken member by member: the successful one gives the type of its data, a
 * failed one gives never and so drops out.
 */
type DataOf<Answer> = Answer extends { readonly success: true; readonly data?: infer Data } ? Data : never;

/** Gives the data alone, or throws; the envelope comes around it. */
type WorkOf<Signature> = Signature extends (...args: infer Args) => infer Answer
  ? (...args: Args) => DataOf<Answer> | Promise<DataOf<Answer>>
  : never;

type TodoChannel = Extract<RequestChannel, `todo:${string}`>;
type TodoWork = {
  readonly [Channel in Exclude<TodoChannel, 'todo:delete'>]: WorkOf<HandlerSignature<Channel>>;
};

/** A text in the place of a list would be walked letter by letter: "12" would mean the todos 1 and 2. */
const ANY_LENGTH = { maxLength: Number.POSITIVE_INFINITY };

/**
 * Lets pages work with todos. What pages change is announced here: others who use the service announce their changes
 * themselves.
 */
export function registerTodoChannels(channels: ChannelRegistry, todos: TodoService, tags: TagService): void {
  const announce = (event: 'todo-created' | 'todo-updated', todo: TodoRecord) => {
    todos.emit(event, todo);
    return todo;
  };

  answerInEnvelopes(channels, {
    'todo:create': (todo) => announce('todo-created', todos.createTodo(todo)),
    'todo:getAll': (options) => todos.getAllTodos(options),
    'todo:getByQuadrant': (includeCompleted) => todos.getTodosByQuadrant(includeCompleted),
    'todo:update': (id, changes) => announce('todo-updated', todos.updateTodo(id, changes)),
    'todo:toggleComplete': (id) => announce('todo-updated', todos.toggleTodoComplete(id)),
    'todo:restore': (id) => announce('todo-updated', todos.restoreTodo(id)),
    'todo:addFocusTime': (id, seconds) => announce('todo-updated', todos.addFocusTime(id, seconds)),
    'todo:getStats': () => todos.getTodoStats(),
    'todo:getDueToday': () => todos.getTodosDueToday(),
    'todo:getByDate': (day) => todos.getTodosByDate(day),
    'todo:getOverdue': () => todos.getOverdueTodos(),
    'todo:search': (query) => todos.searchTodos(query),
    'todo:getByPriority': () => todos.getTodosByPriority(),
    'todo:getByDueDate': () => todos.getTodosByDueDate(),
    'todo:getByCreatedAt': () => todos.getTodosByCreatedAt(),
    'todo:batchUpdate': (changes) => {
      // Runs before the service is called, so a wrong list changes nothing and emits nothing.
      validateArray(changes, 'updates', { ...ANY_LENGTH, itemValidator: validateObject });
      todos.batchUpdateTodos(changes);
      todos.emit('todos-batch-updated', changes);
    },
    'todo:batchDelete': (ids) => {
      validateArray(ids, 'ids', ANY_LENGTH);
      todos.batchDeleteTodos(ids);
      todos.emit('todos-batch-deleted', ids);
    },
    'todo:batchComplete': (ids) => {
      validateArray(ids, 'ids', ANY_LENGTH);
      const failures: string[] = [];
      const count = todos.batchCompleteTodos(ids, (todo, error) =>
        failures.push(`“${todo?.content}”没有完成：${errorMessage(error)}`),
      );
      todos.emit('todos-batch-completed', ids);
      if (failures.length > 0) throw new Error(failures.join('；'));
      return count;
    },
    'todo:getPriorityStats': () => todos.getPriorityStats(),
    'todo:getTagSuggestions': async (input) => {
      // The tag service answers in an envelope. It is opened here, or the page would get one
      // inside another, and its failure is thrown to become the failure of this channel.
      const answer = await tags.getTagSuggestions(input);
      if (!answer.success) throw new Error(answer.error || '获取标签建议失败');
      return answer.data ?? [];
    },
    'todo:searchTags': (query) => tags.searchTags(query),
    'todo:getTodoTagStats': () => todos.getTodoTagStats(),
    'todo:export': (options) => todos.exportTodos(options),
    'todo:getRecurring': () => todos.getRecurringTodos(),
    'todo:processRecurring': () => todos.processRecurringTodos(),
    'todo:getSubtasks': (parentSyncId) => todos.getSubtasks(parentSyncId),
    'todo:getSubtasksForParents': (parentSyncIds) => todos.getSubtasksForParents(parentSyncIds),
  });

  channels.handle('todo:delete', (_sender, id) =>
    attempt('删除待办事项', () => {
      const isDeleted = todos.deleteTodo(id);
      // A deletion that answers false is not announced, and the page then gets false both as
      // success and as data.
      if (isDeleted) todos.emit('todo-deleted', id);
      return { success: isDeleted, data: isDeleted };
    }),
  );
}

function answerInEnvelopes(channels: ChannelRegistry, table: TodoWork): void;
function answerInEnvelopes(
  channels: { handle(channel: string, handler: AnyHandler): void },
  table: Readonly<Record<string, (...args: never[]) => unknown>>,
): void {
  for (const [channel, work] of Object.entries(table)) {
    channels.handle(channel, (_sender: Sender, ...args: never[]) =>
      attemptData(`${channel} `, () => work(...args)),
    );
  }
}
