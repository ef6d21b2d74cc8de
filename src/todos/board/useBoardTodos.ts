import { useCallback, useMemo } from 'react';
import type { TodoRecord, TodosByQuadrant } from '../../../common/types/todos/todo';
import { fetchTodosByQuadrant, toggleTodoComplete } from '../../api/todos';
import { reportFailure } from '../../ui/notify/notify';
import { useError } from '../../ui/notify/useError';
import { EarlyAnswer } from '../../utils/EarlyAnswer';
import { useLatest } from '../../utils/hooks/useLatest';
import { isRepeatNotStarted } from '../../utils/todos/todoDates';
import { removeTodos } from '../shared/removeTodos';
import { useMovedTodos } from '../shared/todoMoves';
import { useTodoLoader } from '../shared/useTodoLoader';
import { QUADRANTS } from './quadrants';

export interface BoardTodos {
  readonly groups: TodosByQuadrant;
  /** Those of all four groups, in the board's order. */
  readonly todos: readonly TodoRecord[];
  /** There is nothing to show yet. Later loads are silent. */
  readonly isLoading: boolean;
  readonly reload: () => Promise<void>;
  readonly tellHost: () => void;
  /** After a change: loads anew and tells the host. */
  readonly showChange: () => Promise<void>;
  readonly mergeRecord: (record: TodoRecord) => void;
  /** Without a second click. A failure is shown and passed on. */
  readonly toggleTodo: (todo: TodoRecord) => Promise<void>;
  readonly removeTodo: (todo: TodoRecord) => Promise<void>;
}

const NO_GROUPS: TodosByQuadrant = {
  urgent_important: [],
  not_urgent_important: [],
  urgent_not_important: [],
  not_urgent_not_important: [],
};

/**
 * The empty groups lie underneath, so a quadrant that the answer leaves out is still a list. The
 * code below calls some, filter and map on each of them.
 */
const early = new EarlyAnswer(async (showCompleted: boolean) => ({
  ...NO_GROUPS,
  ...(await fetchTodosByQuadrant(showCompleted)),
}));

/** Before the screen is drawn. */
export const askForBoardTodos = (showCompleted: boolean) => early.ask(showCompleted);

/** The todos of the screen, and the changes that both of its faces make. */
export function useBoardTodos(
  showCompleted: boolean,
  refreshTrigger: number,
  onRefresh: () => void,
): BoardTodos {
  const { showError } = useError();
  // Read when it is called, so after a slow reload the host's newest callback runs, not the one
  // from the render that began the change.
  const host = useLatest(onRefresh);
  const report = useCallback(
    (error: unknown, text: string) => {
      console.error(`${text}:`, error);
      showError(error, text);
    },
    [showError],
  );
  const request = useCallback(() => early.request(showCompleted), [showCompleted]);
  const { data, setData, isFirstLoad, reload } = useTodoLoader(request, {
    initial: NO_GROUPS,
    early: () => early.find(showCompleted),
    refreshTrigger,
    // A failed load is reported and gives the loader empty groups instead of an error.
    onFailure: (error) => {
      report(error, '加载待办事项失败');
      return NO_GROUPS;
    },
  });
  const moved = useMovedTodos(reload);
  // The moves are applied in turn, each to the result of the one before. The loaded data stays as
  // it is, so without moves it shows through again.
  const groups = useMemo(() => moved.reduce(withMoved, data), [data, moved]);
  const todos = useMemo(() => QUADRANTS.flatMap(({ key }) => groups[key]), [groups]);

  const tellHost = () => host.current();
  // The host is told after the reload; if the reload rejects, it isn't told.
  const showChange = () => reload().then(tellHost);
  return {
    groups,
    todos,
    isLoading: isFirstLoad,
    reload,
    tellHost,
    showChange,
    mergeRecord: (record) => {
      // Working from the current state lets two merges in quick succession build on each other.
      setData((now) => withRecord(now, record));
      tellHost();
    },
    toggleTodo: async (todo) => {
      // Nothing is sent and the promise still fulfils, so the caller sees no error.
      if (isRepeatNotStarted(todo)) return;
      // Both handlers belong to one then, so an error from the reload isn't reported as a failed
      // toggle. This one throws again for the caller, while removeTodo below ends its failure with
      // the report.
      await toggleTodoComplete(todo.id).then(showChange, (error) => {
        reportFailure(error, '更新待办事项');
        throw error;
      });
    },
    removeTodo: (todo) => removeTodos([todo]).then(showChange, (error) => report(error, '删除待办事项失败')),
  };
}

/**
 * The record stays in the quadrant where it is found, even if its flags now say another. If it is
 * in none, the same object comes back and React has nothing to redraw.
 */
function withRecord(groups: TodosByQuadrant, record: TodoRecord): TodosByQuadrant {
  const key = QUADRANTS.find(({ key }) => groups[key].some(({ id }) => id === record.id))?.key;
  if (!key) return groups;
  return {
    ...groups,
    [key]: groups[key].map((todo) => (todo.id === record.id ? { ...todo, ...record } : todo)),
  };
}

/** Puts a todo into the quadrant of its flags, about where the core will list it. */
function withMoved(groups: TodosByQuadrant, todo: TodoRecord): TodosByQuadrant {
  const isShown = QUADRANTS.some(({ key }) => groups[key].some(({ id }) => id === todo.id));
  if (!isShown) return groups;
  const placeAmong = (others: readonly TodoRecord[]) => {
    const next = others.findIndex((other) => orderKey(other) > orderKey(todo));
    return next === -1 ? others.length : next;
  };
  const regrouped = QUADRANTS.map(({ key, flags }) => {
    // Taken out of every quadrant first, so it can't show up twice.
    const others = groups[key].filter(({ id }) => id !== todo.id);
    const isOwn =
      flags.isImportant === Boolean(todo.is_important) && flags.isUrgent === Boolean(todo.is_urgent);
    return [key, isOwn ? others.toSpliced(placeAmong(others), 0, todo) : others];
  });
  return { ...groups, ...Object.fromEntries(regrouped) };
}

const orderKey = ({ due_date, created_at }: TodoRecord) => `${due_date ?? '9999'} ${created_at}`;
