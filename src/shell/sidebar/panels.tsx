import type { ComponentType } from 'react';
import { lazily } from '../../utils/lazily';
import { NoteListPanel } from '../notesList/NoteListPanel';
import type { SecondarySidebarProps } from './secondarySidebarProps';

const TrashNoteList = lazily(() => import('../trash/TrashNoteList'), 'TrashNoteList');
const TodoList = lazily(() => import('../../todos/list/TodoList'), 'TodoList');
const CalendarDayNotesPanel = lazily(
  () => import('../../todos/calendar/panels/CalendarDayNotesPanel'),
  'CalendarDayNotesPanel',
);
const CalendarDayTodosPanel = lazily(
  () => import('../../todos/calendar/panels/CalendarDayTodosPanel'),
  'CalendarDayTodosPanel',
);
const TimelineFilterPanel = lazily(
  () => import('../../todos/timeline/TimelineFilterPanel'),
  'TimelineFilterPanel',
);
const StoreFilterPanel = lazily(() => import('../../plugins/StoreFilterPanel'), 'StoreFilterPanel');
const SectionList = lazily(() => import('../../settings/SectionList'), 'SectionList');
const ConversationHistory = lazily(
  () => import('../../ai/history/ConversationHistory'),
  'ConversationHistory',
);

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
  calendar: (props) =>
    props.calendarViewMode === 'notes' ? (
      <CalendarDayNotesPanel selectedDate={props.selectedDate} />
    ) : (
      <CalendarDayTodosPanel
        selectedDate={props.selectedDate}
        showCompleted={props.showCompleted}
        refreshToken={props.calendarRefreshTrigger}
        onTodoSelect={props.onTodoSelect}
        onTodoUpdated={props.onTodoUpdated}
        onMultiSelectChange={props.onMultiSelectChange}
        onMultiSelectRefChange={props.onMultiSelectRefChange}
      />
    ),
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
