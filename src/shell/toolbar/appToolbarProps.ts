/*
 * Declares one flat set of props for the tools of all views, so that the toolbar can draw any of
 * them alike and each takes what it needs. Most props come as a value and a callback that asks the
 * owner for a change.
 */
import type { TodoFormValues } from '../../todos/form/todoFormValues';
import type { WindowState } from '../layout/useWindowStore';

/** What the window hands to the toolbar, and the toolbar to the tools of each view. */
export interface AppToolbarProps {
  readonly onToggleSidebar: () => void;
  readonly sidebarOpen: boolean;
  readonly showDeleted: boolean;
  /**
   * Passes no value: the owner flips the state itself, unlike the `onChange` kind below, which
   * gets the new one.
   */
  readonly onToggleDeleted: () => void;
  /**
   * A key such as `notes`, or the id of a widget's or plugin's view.
   */
  readonly currentView: string;
  readonly todoViewMode: WindowState['todoViewMode'];
  readonly onTodoViewModeChange: (mode: WindowState['todoViewMode']) => void;
  readonly todoShowCompleted: boolean;
  readonly onTodoShowCompletedChange: (isShown: boolean) => void;
  readonly onCreateTodo: (presets?: Partial<TodoFormValues>) => void;
  readonly calendarCurrentDate: Date;
  readonly onCalendarDateChange: (date: Date) => void;
  readonly calendarShowCompleted: boolean;
  readonly onCalendarShowCompletedChange: (isShown: boolean) => void;
  /**
   * `null` while no day is selected.
   */
  readonly selectedDate: Date | null;
  readonly onSelectedDateChange: (date: Date | null) => void;
  readonly calendarViewMode: WindowState['calendarViewMode'];
  readonly onCalendarViewModeChange: (mode: WindowState['calendarViewMode']) => void;
}
