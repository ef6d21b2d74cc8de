import { useEffect, useMemo, useState } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { fetchSubtasksForParents } from '../../api/todos';
import { useAllNotes } from '../../store/useAllNotes';
import { useStore } from '../../store/useStore';
import { useAllTodos } from '../shared/useAllTodos';
import { buildTimelineItems } from './model/buildTimelineItems';

/** All notes and todos, the oldest first. None until the todos have come, so that the feed appears in one piece. */
export function useTimelineItems() {
  useEffect(() => void useStore.getState().loadNotes(), []);
  const notes = useAllNotes();
  const { todos, isFirstLoad, reload } = useAllTodos(undefined, (error) =>
    console.error('加载时间轴待办失败:', error),
  );
  const subtasks = useSubtasksToSearch(todos);
  const items = useMemo(
    () => (isFirstLoad ? [] : buildTimelineItems(notes, todos, subtasks)),
    [isFirstLoad, notes, todos, subtasks],
  );
  return { items, isFirstLoad, refreshTodos: reload };
}

const NO_SUBTASKS: readonly TodoRecord[] = [];

/** No bubble shows them, so they are read only when somebody searches. */
function useSubtasksToSearch(todos: readonly TodoRecord[]): readonly TodoRecord[] {
  const isSearching = useStore(({ timelineFilter }) => timelineFilter.search.trim() !== '');
  const [subtasks, setSubtasks] = useState(NO_SUBTASKS);
  useEffect(() => {
    if (!isSearching) return;
    let isLatest = true;
    fetchSubtasksForParents(todos.map(({ sync_id }) => sync_id)).then(
      (found) => isLatest && setSubtasks(found),
      (error) => console.error('加载子任务失败:', error),
    );
    return () => {
      isLatest = false;
    };
  }, [todos, isSearching]);
  return subtasks;
}
