import { isRecord } from '../../../common/isRecord';
import { requireBridge } from '../../api/bridge';

export type Fields = Readonly<Record<string, unknown>>;
export type WindowRuntime = ReturnType<typeof createWindowRuntime>;

/** What the hooks of a plugin's window ask through. The core answers under the permissions of that plugin. */
export function createWindowRuntime(pluginId: string) {
  const ask = async (scope: string, action: string, payload?: unknown) => {
    const answer = await requireBridge().pluginStore.request(pluginId, scope, action, payload);
    if (!answer.success) throw new Error(answer.error);
    return answer.data;
  };
  return {
    notes: {
      getAll: async (options: Fields = {}) => {
        const listing = await ask('notes', 'list', options);
        return toRecords(isRecord(listing) && listing.notes);
      },
      create: (data: Fields) => ask('notes', 'create', data),
      update: (id: unknown, data: Fields) => ask('notes', 'update', { id, data }),
      delete: (id: unknown) => ask('notes', 'delete', { id }),
    },
    todos: {
      getAll: async (options: Fields = {}) =>
        toRecords(await ask('todos', 'list', options)).map(withCompleted),
      create: async (data: Fields) => readTodo(await ask('todos', 'create', toStoredTodo(data))),
      update: async (id: unknown, data: Fields) =>
        readTodo(await ask('todos', 'update', { id, data: toStoredTodo(data) })),
      delete: (id: unknown) => ask('todos', 'delete', { id }),
    },
    tags: {
      getAll: async () => toRecords(await ask('tags', 'list')),
      create: (name: string, color?: string) => ask('tags', 'create', { name, color }),
    },
    notifications: { show: (options: Fields) => ask('notifications', 'show', options) },
  };
}

function toRecords(list: unknown): readonly Fields[] {
  return Array.isArray(list) ? list.filter(isRecord) : [];
}

function readTodo(todo: unknown): unknown {
  return isRecord(todo) ? withCompleted(todo) : todo;
}

/** The hooks call `completed` what the core calls `is_completed`. */
function withCompleted(todo: Fields): Fields {
  return { ...todo, completed: Boolean(todo.is_completed) };
}

function toStoredTodo({ completed, ...fields }: Fields = {}): Fields {
  return completed === undefined ? fields : { ...fields, is_completed: Boolean(completed) };
}
