import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import type { TodoRecord } from '../../../common/types/todo';
import { type TodoEditHost, TodoEditSession } from './TodoEditSession';

/** The session of a dialog that stays with one todo, and what it holds now. */
export function useTodoEditSession(todo: TodoRecord, host: TodoEditHost) {
  const latestHost = useRef(host);
  useLayoutEffect(() => {
    latestHost.current = host;
  });
  const [session] = useState(() => new TodoEditSession(todo, () => latestHost.current));
  useEffect(() => session.show(todo), [session, todo]);
  return { session, ...useStore(session.store) };
}
