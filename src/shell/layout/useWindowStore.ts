import { create } from 'zustand';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { pickFields, StoredItem } from '../../store/StoredItem';
import { regainUnsent, storeUnsent } from '../../store/unsentItems';
import { type Prefs, usePrefsStore } from '../../store/usePrefsStore';
import { hasWords, type TodoDraft } from '../../todos/form/todoFormValues';
import {
  type MultiSelectController,
  type MultiSelectReport,
  NO_MULTI_SELECTION,
} from '../../ui/lists/multiSelection';
import { debugLogger } from '../../utils/debugLogger';

/** What the toolbar, the sidebar and the views of the main window share. Only the new todos on their way outlive the page. */
export interface WindowState {
  /** The stored settings are known. */
  readonly isReady: boolean;
  /** Beside the content, in a wide window. */
  readonly isSidebarDocked: boolean;
  /** Over the content, in a narrow one. */
  readonly isSidebarOverlaid: boolean;
  readonly isPaletteOpen: boolean;

  readonly todoViewMode: Prefs['todoDefaultView'];
  readonly todoShowCompleted: boolean;
  readonly todoSortBy: Prefs['todoSortBy'];
  /** While there is one, its dialog is open. */
  readonly editedTodo: TodoRecord | null;
  /** The latest first: the one of the open dialog, and those that were left, or that are still being stored. */
  readonly todoDrafts: readonly TodoDraft[];
  /** While there is one, the dialog for a new todo is open. */
  readonly openDraftId: TodoDraft['id'] | null;
  /** Of the todos that are being stored. */
  readonly wantedDraftIds: readonly TodoDraft['id'][];

  /** A day of the month that the calendar shows. */
  readonly calendarDate: Date;
  readonly calendarSelectedDate: Date | null;
  readonly calendarShowCompleted: boolean;
  readonly calendarViewMode: 'todos' | 'notes' | 'focus';

  /** When these change, the lists and the calendar load their todos anew. */
  readonly todoRefreshCount: number;
  readonly calendarRefreshCount: number;

  readonly multiSelection: MultiSelectReport;
  readonly multiSelectController: MultiSelectController | null;
  /** While there are any, the dialog for their tags is open. */
  readonly taggedNoteIds: MultiSelectReport['selectedIds'];
}

const item = new StoredItem({ name: 'zezar-todo-drafts', store: storeUnsent });

export const useWindowStore = create<WindowState>()(() => {
  const { todoDefaultView, todoShowCompleted, todoSortBy } = usePrefsStore.getState();
  return item.layOver<WindowState>({
    isReady: false,
    isSidebarDocked: true,
    isSidebarOverlaid: false,
    isPaletteOpen: false,
    todoViewMode: todoDefaultView || 'quadrant',
    todoShowCompleted: Boolean(todoShowCompleted),
    todoSortBy: todoSortBy || 'priority',
    editedTodo: null,
    todoDrafts: [],
    openDraftId: null,
    wantedDraftIds: [],
    calendarDate: new Date(),
    calendarSelectedDate: null,
    calendarShowCompleted: false,
    calendarViewMode: 'todos',
    todoRefreshCount: 0,
    calendarRefreshCount: 0,
    multiSelection: NO_MULTI_SELECTION,
    multiSelectController: null,
    taggedNoteIds: [],
  });
});
const followed = item.follow(useWindowStore, (state) => pickFields(state, ['todoDrafts']));
void regainUnsent.then(followed.reload);

export function findOpenDraft({ todoDrafts, openDraftId }: WindowState): TodoDraft | undefined {
  return todoDrafts.find(({ id }) => id === openDraftId);
}

/** The latest of those that were left, for the open dialog to offer. */
export function findLeftDraft({
  todoDrafts,
  openDraftId,
  wantedDraftIds,
}: WindowState): TodoDraft | undefined {
  return todoDrafts.find(
    ({ id, values }) => id !== openDraftId && !wantedDraftIds.includes(id) && hasWords(values),
  );
}

// A default that is changed in the settings holds from then on, not only after the next start.
usePrefsStore.subscribe(({ todoDefaultView, todoShowCompleted, todoSortBy }, before) => {
  if (todoDefaultView !== before.todoDefaultView) useWindowStore.setState({ todoViewMode: todoDefaultView });
  if (todoShowCompleted !== before.todoShowCompleted) useWindowStore.setState({ todoShowCompleted });
  if (todoSortBy !== before.todoSortBy) useWindowStore.setState({ todoSortBy });
});

/** The program runs for weeks, and the month and the day that were looked at before are over. */
export function showTodayInCalendar(): void {
  useWindowStore.setState({ calendarDate: new Date(), calendarSelectedDate: null });
}

/** Setters in the form that components hand on. They stay the same, so memoised children needn't be drawn anew. */
export const windowSetters = {
  setTodoViewMode: (todoViewMode: WindowState['todoViewMode']) => useWindowStore.setState({ todoViewMode }),
  setTodoShowCompleted: (todoShowCompleted: boolean) => useWindowStore.setState({ todoShowCompleted }),
  setTodoSortBy: (todoSortBy: WindowState['todoSortBy']) => useWindowStore.setState({ todoSortBy }),
  setCalendarDate: (calendarDate: Date) => useWindowStore.setState({ calendarDate }),
  setCalendarSelectedDate: (calendarSelectedDate: Date | null) =>
    useWindowStore.setState({ calendarSelectedDate }),
  setCalendarShowCompleted: (calendarShowCompleted: boolean) =>
    useWindowStore.setState({ calendarShowCompleted }),
  setCalendarViewMode: (calendarViewMode: WindowState['calendarViewMode']) => {
    const before = useWindowStore.getState().calendarViewMode;
    debugLogger.log('Calendar view mode changing from', before, 'to', calendarViewMode);
    useWindowStore.setState({ calendarViewMode });
  },
  setMultiSelection: (multiSelection: MultiSelectReport) => useWindowStore.setState({ multiSelection }),
  setMultiSelectController: (multiSelectController: MultiSelectController | null) =>
    useWindowStore.setState({ multiSelectController }),
} as const;
