/*
 * Feeds the lazily loaded secondary sidebar from the window's store and passes its changes back
 * through the store's setters. Whether it is open, and whether it lies over the content, comes
 * from sidebarState. As the toolbar reads the same store, a change made in one shows in the other.
 */
import { lazily } from '../../utils/lazily';
import { useShownView, useTrashShown } from './shownView';
import { collapseSidebar, useNarrowWindow, useSidebarShown } from './sidebarState';
import { useWindowStore, windowSetters } from './useWindowStore';
import { announceTodoChange, editTodo } from './windowTodos';

const SecondarySidebar = lazily(() => import('../sidebar/SecondarySidebar'), 'SecondarySidebar');

/** The secondary sidebar with the state that its panels share with the content. */
export function Sidebar() {
  const isCalendar = useShownView() === 'calendar';
  const isTrashOpen = useTrashShown();
  const isNarrow = useNarrowWindow();
  const isShown = useSidebarShown();
  const state = useWindowStore();
  return (
    <SecondarySidebar
      open={isShown}
      overlay={isNarrow}
      onClose={collapseSidebar}
      onTodoSelect={editTodo}
      viewMode={state.todoViewMode}
      onViewModeChange={windowSetters.setTodoViewMode}
      showCompleted={isCalendar ? state.calendarShowCompleted : state.todoShowCompleted}
      onShowCompletedChange={
        isCalendar ? windowSetters.setCalendarShowCompleted : windowSetters.setTodoShowCompleted
      }
      todoRefreshTrigger={state.todoRefreshCount}
      todoSortBy={state.todoSortBy}
      onTodoSortByChange={windowSetters.setTodoSortBy}
      onTodoUpdated={announceTodoChange}
      selectedDate={state.calendarSelectedDate}
      calendarRefreshTrigger={state.calendarRefreshCount}
      calendarViewMode={state.calendarViewMode}
      showDeleted={isTrashOpen}
      onMultiSelectChange={windowSetters.setMultiSelection}
      onMultiSelectRefChange={windowSetters.setMultiSelectController}
    />
  );
}
