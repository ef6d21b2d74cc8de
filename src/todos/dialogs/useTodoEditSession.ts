import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { useLatest } from '../../utils/hooks/useLatest';
import { type TodoEditHost, TodoEditSession } from './TodoEditSession';

/** The session of a dialog that stays with one todo, and what it holds now. */
export function useTodoEditSession(todo: TodoRecord, host: TodoEditHost) {
  const latestHost = useLatest(host);
  const [session] = useState(() => new TodoEditSession(todo, () => latestHost.current));
  useEffect(() => session.show(todo), [session, todo]);
  return { session, ...useStore(session.store) };
}
