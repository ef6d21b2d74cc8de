import { type RefObject, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { askForFreshTodos, followTodos } from '../../store/todos/cachedTodos';
import { useTodoCacheStore } from '../../store/todos/todoCache';
import { useLatest } from '../../utils/hooks/useLatest';
import type { TodoFormHandle } from '../form/TodoFormFields';
import { type TodoEditHost, TodoEditSession } from './TodoEditSession';

/** The session of a dialog that stays with one todo, and what it holds now. It follows what others do to the todo. */
export function useTodoEditSession(
  todo: TodoRecord,
  host: TodoEditHost,
  form: RefObject<TodoFormHandle | null>,
) {
  // The session is built once, so it asks for the host and the form at call time instead of
  // holding those of the first render.
  const latestHost = useLatest({ ...host, handOver: () => form.current?.handOver() });
  const [session] = useState(() => new TodoEditSession(todo, () => latestHost.current));
  useEffect(() => session.show(todo), [session, todo]);
  useEffect(() => {
    const stopFollowing = followTodos(() => {
      const newer = useTodoCacheStore.getState().todos.find(({ id }) => id === todo.id);
      if (newer) session.show(newer);
    });
    askForFreshTodos();
    return stopFollowing;
  }, [session, todo.id]);
  return { session, ...useStore(session.store) };
}
