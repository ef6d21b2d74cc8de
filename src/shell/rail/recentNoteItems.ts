/*
 * Builds the context menu of a recent note from the entries that it is given, and sends each
 * action to the recent notes store with the note's id.
 */
import type { PageNote } from '../../../common/types/notes/note';
import { useRecentNotesStore } from '../../store/useRecentNotesStore';
import type { ContextMenuItem } from '../../ui/menus/ItemContextMenu';
import type { RecentEntry } from './recentNotes';

/** Pinned notes stay when others are closed, so an item that would find only such notes is disabled. */
export function recentNoteItems(
  entries: readonly RecentEntry[],
  id: PageNote['id'],
): readonly ContextMenuItem[] {
  const { togglePin, remove, closeAbove, closeBelow, closeOthers } = useRecentNotesStore.getState();
  const position = entries.findIndex(({ note }) => note.id === id);
  // With a pinned note at 0, the chosen one at 1 and an unpinned one at 2, closing above is
  // disabled, while closing below and closing the others are enabled.
  const canCloseAbove = entries.some(({ pinned }, at) => !pinned && at < position);
  const canCloseBelow = entries.some(({ pinned }, at) => !pinned && at > position);
  return [
    { label: entries[position]?.pinned ? '取消固定' : '固定', onClick: () => togglePin(id) },
    { label: '关闭', onClick: () => remove(id) },
    { key: 'line', divider: true },
    { label: '关闭以上', disabled: !canCloseAbove, onClick: () => closeAbove(id) },
    { label: '关闭以下', disabled: !canCloseBelow, onClick: () => closeBelow(id) },
    { label: '关闭其他', disabled: !canCloseAbove && !canCloseBelow, onClick: () => closeOthers(id) },
  ];
}
