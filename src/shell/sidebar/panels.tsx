import { type ComponentType, lazy } from 'react';
import { lazily } from '../lazily';
import { NoteListPanel } from '../notesList/NoteListPanel';
import type { SecondarySidebarProps } from '../slotTypes';

const TrashNoteList = lazy(async () => ({
  default: (await import('../trash/TrashNoteList')).TrashNoteList,
}));
const TodoList = lazily(() => import('../../todos/list/TodoList'), 'TodoList');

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
  todo: (props) => (
    <TodoList
      showCompleted={props.showCompleted}
      sortBy={props.todoSortBy}
      refreshTrigger={props.todoRefreshTrigger}
      onSortByChange={props.onTodoSortByChange}
      onTodoSelect={props.onTodoSelect}
      onTodoUpdated={props.onTodoUpdated}
      onMultiSelectChange={props.onMultiSelectChange}
      onMultiSelectRefChange={props.onMultiSelectRefChange}
    />
  ),
};
