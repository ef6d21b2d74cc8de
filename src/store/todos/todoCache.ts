import { create } from 'zustand';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { findBridge } from '../../api/bridge';
import { fetchTodos } from '../../api/todos';
import { joinEndings } from '../../utils/joinEndings';
import { onTodosChanged } from './onTodosChanged';

interface TodoCache {
  /** Completed ones included, subtasks not. */
  readonly todos: readonly TodoRecord[];
  /** Nothing has arrived yet. */
  readonly loading: boolean;
  /** Of the last load; the todos are then those of the load before. */
  readonly error: string;
}

/** All todos, for the notes that refer to them: one list for the whole page, loaded while something shows it. */
export const useTodoCacheStore = create<TodoCache>()(() => ({ todos: [], loading: true, error: '' }));

let subscribers = 0;
let generation = 0;
let newest = Promise.resolve();
let stopFollowing = () => {};

/** Of loads that overlap, the newest counts, and all wait for it. Without subscribers nothing is loaded. */
export async function refreshTodoCache(): Promise<void> {
  if (subscribers === 0) return;
  generation += 1;
  newest = load(generation);
  await newest;
}

async function load(own: number): Promise<void> {
  const answer = await fetchTodos({ includeCompleted: true }).then(
    (todos) => ({ todos, error: '' }),
    (error) => ({ error: errorMessage(error) }),
  );
  if (own === generation) useTodoCacheStore.setState({ ...answer, loading: false });
  else await newest;
}

/** Keeps the cache fresh until the returned function is called. */
export function subscribeTodoRefCache(): () => void {
  subscribers += 1;
  if (subscribers === 1) stopFollowing = followTodos();
  let isSubscribed = true;
  return () => {
    if (!isSubscribed) return;
    isSubscribed = false;
    subscribers -= 1;
    if (subscribers > 0) return;
    generation += 1; // An answer on its way comes too late.
    newest = Promise.resolve();
    stopFollowing();
  };
}

function followTodos(): () => void {
  const refresh = () => void refreshTodoCache();
  refresh();
  return joinEndings(findBridge()?.sync?.onSyncComplete?.(refresh), onTodosChanged(refresh));
}

/** Each linked task asks, whenever it is drawn or written. */
const indexes = new WeakMap<readonly TodoRecord[], ReadonlyMap<string, TodoRecord>>();

/** The todo that a reference in a note names. */
export function findTodoByRef(todos: readonly TodoRecord[], ref: string | number): TodoRecord | undefined {
  const index = indexes.get(todos) ?? new Map(todos.map((todo) => [String(todo.sync_id || todo.id), todo]));
  indexes.set(todos, index);
  return index.get(String(ref));
}
