import { type ComponentType, lazy } from 'react';
import { NoteListPanel } from '../notesList/NoteListPanel';
import type { SecondarySidebarProps } from '../slotTypes';

const TrashNoteList = lazy(async () => ({
  default: (await import('../trash/TrashNoteList')).TrashNoteList,
}));

/** What the sidebar shows beside each view. It is closed beside all others. */
export const PANELS: Readonly<Record<string, ComponentType<SecondarySidebarProps>>> = {
  notes: ({ showDeleted, onMultiSelectChange, onMultiSelectRefChange }) =>
    showDeleted ? (
      <TrashNoteList />
    ) : (
      <NoteListPanel
        onMultiSelectChange={onMultiSelectChange}
        onMultiSelectRefChange={onMultiSelectRefChange}
      />
    ),
};
