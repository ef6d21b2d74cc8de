import { useEffect, useMemo } from 'react';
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
  const items = useMemo(
    () => (isFirstLoad ? [] : buildTimelineItems(notes, todos)),
    [isFirstLoad, notes, todos],
  );
  return { items, isFirstLoad, refreshTodos: reload };
}
