import { useCallback, useEffect, useMemo, useState } from 'react';
import { fetchTodosByCreatedAt, fetchTodosByDueDate, fetchTodosByPriority } from '../../api/todos';
import { settleRows, useStillRows } from '../../store/todos/ticks';
import { useSearchOrLoad } from '../../ui/lists/useSearchOrLoad';
import { EarlyAnswer } from '../../utils/EarlyAnswer';
import { useTodoLoader } from '../shared/useTodoLoader';
import { filterRows, NO_FILTERS, type TodoFilters } from './todoFilters';
import { type ListedTodo, sortRows, type TodoRow, type TodoSortOrder, toRow } from './todoRows';
import { useTodoSearch } from './useTodoSearch';

export interface TodoRowSource {
  readonly showCompleted?: boolean;
  readonly sortBy?: TodoSortOrder;
  /** Each change reloads. */
  readonly refreshTrigger?: number;
  /** With `isExternalData` they are shown in place of all todos. Each new array is read anew. */
  readonly externalTodos?: readonly ListedTodo[];
  readonly isExternalData?: boolean;
  /** The day whose todos are handed in. */
  readonly dragSourceDate?: Date | null;
}

const NO_ROWS: readonly TodoRow[] = [];

const early = new EarlyAnswer(async (order: TodoSortOrder | undefined) =>
  toRows(await fetchSorted(order), order),
);

/** Before a list of all todos is drawn. */
export const askForTodoRows = (order: TodoSortOrder) => early.ask(order);

/** The rows of a todo list: loaded, handed in or found, then sorted and filtered. */
export function useTodoRows(source: TodoRowSource) {
  const { showCompleted = false, sortBy, refreshTrigger, dragSourceDate: day } = source;
  const handedIn = source.isExternalData ? source.externalTodos : undefined;
  const [{ filters, newestId }, setChoice] = useState({ filters: NO_FILTERS, newestId: Infinity });
  const { found, search, clearSearch, forgetFound, refreshFound } = useTodoSearch();

  const request = useCallback(async () => {
    const asked = handedIn ? toRows(handedIn, sortBy, day) : early.request(sortBy);
    const [todos] = await Promise.all([asked, refreshFound()]);
    return todos;
  }, [handedIn, sortBy, day, refreshFound]);
  const { data, isFirstLoad, isLoading, reload } = useTodoLoader(request, {
    initial: NO_ROWS,
    early: () => (handedIn ? toRows(handedIn, sortBy, day) : early.find(sortBy)),
    refreshTrigger,
    onFailure,
  });
  // A search has found the done ones, too.
  useEffect(forgetFound, [forgetFound, filters, sortBy, day]);

  const { localSearchQuery: text, setLocalSearchQuery: setText } = useSearchOrLoad({
    searchFunction: search,
    loadFunction: () => {
      clearSearch();
      forgetFound();
      void reload();
    },
    loadOnMount: false, // the loader has done that
  });
  useEffect(settleRows, [filters, showCompleted, sortBy, day, text]);

  // What was begun since stays in sight, or it would seem lost. The next day that is handed in has other todos.
  const setFilters = (chosen: TodoFilters) => {
    const newest = data.reduce((last, { id }) => Math.max(last, id), 0);
    setChoice({ filters: chosen, newestId: handedIn || isFirstLoad ? Infinity : newest });
  };
  const chosen = useMemo(() => {
    const passing = new Set(filterRows(data, filters, new Date()));
    const listed = found ?? data.filter((row) => passing.has(row) || row.id > newestId);
    const showsDone = showCompleted || filters.statuses.includes('completed');
    return showsDone ? listed : listed.filter((row) => !row.completed);
  }, [found, data, filters, newestId, showCompleted]);
  const rows = useStillRows(chosen);
  const existing = useMemo(() => (found ? [...data, ...found] : data), [data, found]);
  return { rows, existing, found, isLoading, reload, filters, setFilters, text, setText };
}

function toRows(
  todos: readonly ListedTodo[],
  order: TodoSortOrder | undefined,
  day?: Date | null,
): readonly TodoRow[] {
  return sortRows(
    todos.map((todo) => toRow(todo, day)),
    order,
  );
}

function fetchSorted(order: TodoSortOrder | undefined): Promise<readonly ListedTodo[]> {
  if (order === 'priority') return fetchTodosByPriority();
  return order === 'dueDate' ? fetchTodosByDueDate() : fetchTodosByCreatedAt();
}

function onFailure(error: unknown): readonly TodoRow[] {
  console.error('加载待办事项失败:', error);
  return NO_ROWS;
}
