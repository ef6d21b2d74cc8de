import { AppToolbar } from '../toolbar/AppToolbar';
import { useShownView, useTrashShown } from './shownView';
import { toggleSidebar, toggleTrash, useSidebarShown } from './sidebarState';
import { useWindowStore, windowSetters } from './useWindowStore';
import { openTodoCreation } from './windowTodos';

/** The toolbar with the state that it shows and changes. */
export function Toolbar() {
  // The shown view, not the chosen one: the toolbar thus changes together with the content and not
  // ahead of it.
  const currentView = useShownView();
  const isTrashOpen = useTrashShown();
  const isSidebarShown = useSidebarShown();
  const state = useWindowStore();
  // The profile has no toolbar. The return comes after the hooks, whose order must not depend on
  // the view.
  if (currentView === 'profile') return null;
  return (
    <AppToolbar
      onToggleSidebar={toggleSidebar}
      sidebarOpen={isSidebarShown}
      showDeleted={isTrashOpen}
      onToggleDeleted={toggleTrash}
      currentView={currentView}
      todoViewMode={state.todoViewMode}
      onTodoViewModeChange={windowSetters.setTodoViewMode}
      todoShowCompleted={state.todoShowCompleted}
      onTodoShowCompletedChange={windowSetters.setTodoShowCompleted}
      onCreateTodo={openTodoCreation}
      calendarCurrentDate={state.calendarDate}
      onCalendarDateChange={windowSetters.setCalendarDate}
      calendarShowCompleted={state.calendarShowCompleted}
      onCalendarShowCompletedChange={windowSetters.setCalendarShowCompleted}
      selectedDate={state.calendarSelectedDate}
      onSelectedDateChange={windowSetters.setCalendarSelectedDate}
      calendarViewMode={state.calendarViewMode}
      onCalendarViewModeChange={windowSetters.setCalendarViewMode}
    />
  );
}
