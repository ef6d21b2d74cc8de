import { useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';

/** The notes that the user has had open. */
export function useOpenedIds(): ReadonlySet<PageNote['id']> {
  const openId = useStore((state) => state.selectedNoteId);
  const [ids, setIds] = useState<ReadonlySet<PageNote['id']>>(new Set());
  if (openId !== null && !ids.has(openId)) setIds(new Set([...ids, openId]));
  return ids;
}

/** Whatever is newer has been begun since. */
export function findNewestId(found: readonly PageNote['id'][] = []): PageNote['id'] {
  const { notes, isLoading } = useStore.getState();
  // Before all notes are loaded nobody can tell which of them are newer.
  if (notes.length === 0 || isLoading) return Infinity;
  return [...notes.map(({ id }) => id), ...found].reduce((newest, id) => Math.max(newest, id), 0);
}
