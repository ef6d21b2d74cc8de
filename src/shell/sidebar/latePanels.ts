import { lazily } from '../../utils/lazily';
import { useWindowStore } from '../layout/useWindowStore';

// Apart from the sidebar, whose code a view doesn't need in order to load its panel.

export const TrashNoteList = lazily(() => import('../trash/TrashNoteList'), 'TrashNoteList');
export const TodoList = lazily(
  () => import('../../todos/list/TodoList'),
  'TodoList',
  async () => {
    const { askForTodoRows } = await import('../../todos/list/useTodoRows');
    await askForTodoRows(useWindowStore.getState().todoSortBy);
  },
);
export const CalendarDayNotesPanel = lazily(
  () => import('../../todos/calendar/panels/CalendarDayNotesPanel'),
  'CalendarDayNotesPanel',
);
export const CalendarDayTodosPanel = lazily(
  () => import('../../todos/calendar/panels/CalendarDayTodosPanel'),
  'CalendarDayTodosPanel',
  askForAllTodos,
);
export const TimelineFilterPanel = lazily(
  () => import('../../todos/timeline/TimelineFilterPanel'),
  'TimelineFilterPanel',
);
export const StoreFilterPanel = lazily(() => import('../../plugins/StoreFilterPanel'), 'StoreFilterPanel');
export const SectionList = lazily(() => import('../../settings/SectionList'), 'SectionList');
export const ConversationHistory = lazily(
  () => import('../../ai/history/ConversationHistory'),
  'ConversationHistory',
);

/** Open and done ones, for the views that show them by day. */
export async function askForAllTodos(): Promise<void> {
  await (await import('../../todos/shared/useAllTodos')).askForAllTodos();
}
