import { useCallback, useMemo } from 'react';
import { requireRuntime, useRuntimeList } from './useRuntimeList';
import type { Fields, WindowRuntime } from './windowRuntime';

// Their functions stay the same from one drawing to the next, so that plugins can name them in their effects.

export function useNotes(runtime: WindowRuntime | null) {
  const { items, loading, error, fetch, change } = useRuntimeList(runtime, 'notes');
  const changes = useMemo(
    () => ({
      createNote: (data: Fields) => change(({ notes }) => notes.create(data)),
      updateNote: (id: unknown, data: Fields) => change(({ notes }) => notes.update(id, data)),
      // `void` drops the result, so the promise resolves to nothing, yet the deletion is still
      // awaited.
      deleteNote: async (id: unknown) => void (await change(({ notes }) => notes.delete(id))),
    }),
    [change],
  );
  return { notes: items, loading, error, fetchNotes: fetch, ...changes };
}

export function useTodos(runtime: WindowRuntime | null) {
  const { items, loading, error, fetch, change } = useRuntimeList(runtime, 'todos');
  const changes = useMemo(
    () => ({
      createTodo: (data: Fields) => change(({ todos }) => todos.create(data)),
      updateTodo: (id: unknown, data: Fields) => change(({ todos }) => todos.update(id, data)),
      deleteTodo: async (id: unknown) => void (await change(({ todos }) => todos.delete(id))),
    }),
    [change],
  );
  // Reads `completed` from the loaded items, so this function is a new one whenever `items` is.
  const toggleComplete = useCallback(
    async (id: unknown) => {
      requireRuntime(runtime);
      const todo = items.find((item) => item.id === id);
      if (todo) await changes.updateTodo(id, { completed: !todo.completed });
    },
    [runtime, items, changes],
  );
  return { todos: items, loading, error, fetchTodos: fetch, ...changes, toggleComplete };
}

export function useTags(runtime: WindowRuntime | null) {
  const { items, loading, error, fetch, change } = useRuntimeList(runtime, 'tags');
  const createTag = useCallback(
    (name: string, color?: string) => change(({ tags }) => tags.create(name, color)),
    [change],
  );
  return { tags: items, loading, error, fetchTags: fetch, createTag };
}

export function useNotifications(runtime: WindowRuntime | null) {
  const showNotification = useCallback(
    async (options: Fields) => {
      // Whatever is thrown here is logged and not passed on, so the plugin's promise resolves even
      // when no notification was shown.
      try {
        requireRuntime(runtime);
        await runtime?.notifications.show(options);
      } catch (error) {
        console.error('[ZezarReact] 显示通知失败:', error);
      }
    },
    [runtime],
  );
  return { showNotification };
}
