/*
 * Maps the name of a view to what fills the sidebar beside it. The sidebar looks up the current
 * view and hands its whole set of props to the entry, which passes on what the panel needs. Apart
 * from the notes list, the lists and filters come from latePanels.ts, where their code is imported
 * on demand. The calendar has a component of its own, since it must choose between two panels.
 */
import type { ComponentType } from 'react';
import { useOnceReady } from '../../utils/hooks/useOnceReady';
import { NoteListPanel } from '../notesList/NoteListPanel';
import {
  CalendarDayNotesPanel,
  CalendarDayTodosPanel,
  ConversationHistory,
  SectionList,
  StoreFilterPanel,
  TimelineFilterPanel,
  TodoList,
  TrashNoteList,
} from './latePanels';
import type { SecondarySidebarProps } from './secondarySidebarProps';

/** What the sidebar shows beside each view. It is closed beside all others. */
export const PANELS: Readonly<Record<string, ComponentType<SecondarySidebarProps>>> = {
  // A name that is missing from this table gives undefined, whatever the type says, and the
  // sidebar tests for that to stay closed. The trash list gets no multi-selection callbacks.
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
  calendar: CalendarDayPanel,
  timeline: () => <TimelineFilterPanel />,
  plugins: () => <StoreFilterPanel />,
  settings: () => <SectionList />,
  ai: (props) => (
    <ConversationHistory
      onMultiSelectChange={props.onMultiSelectChange}
      onMultiSelectRefChange={props.onMultiSelectRefChange}
    />
  ),
};

/** The notes or the todos of the selected day. */
function CalendarDayPanel(props: SecondarySidebarProps) {
  const isNotes = useOnceReady(props.calendarViewMode === 'notes', (areNotesWanted) =>
    (areNotesWanted ? CalendarDayNotesPanel : CalendarDayTodosPanel).load(),
  );
  if (isNotes) return <CalendarDayNotesPanel selectedDate={props.selectedDate} />;
  return (
    <CalendarDayTodosPanel
      selectedDate={props.selectedDate}
      showCompleted={props.showCompleted}
      refreshToken={props.calendarRefreshTrigger}
      onTodoSelect={props.onTodoSelect}
      onTodoUpdated={props.onTodoUpdated}
      onMultiSelectChange={props.onMultiSelectChange}
      onMultiSelectRefChange={props.onMultiSelectRefChange}
    />
  );
}
