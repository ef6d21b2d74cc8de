import { useState } from 'react';
import type { TimelineFilter } from '../../store/main/timelineFilter';
import { useStore } from '../../store/useStore';
import type { TimelineItem } from './model/timelineItem';

type ItemId = TimelineItem['id'];

const NONE: readonly ItemId[] = [];

/** What the user has written since the filter was set. It stays in sight, or it would seem lost. */
export function useCaptured(
  filter: TimelineFilter,
): readonly [ids: readonly ItemId[], keep: (id: ItemId) => void] {
  const [captured, setCaptured] = useState({ filter, ids: NONE });
  const keep = (id: ItemId) => {
    const { timelineFilter: present } = useStore.getState();
    setCaptured((last) => ({ filter: present, ids: [...(last.filter === present ? last.ids : NONE), id] }));
  };
  return [captured.filter === filter ? captured.ids : NONE, keep];
}
