/*
 * Describes the one set of props that passes through the sidebar whole, so a panel can be given
 * something new without a change to the sidebar itself.
 */
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { MultiSelectController, MultiSelectReport } from '../../ui/lists/multiSelection';
import type { WindowState } from '../layout/useWindowStore';

/** What the window hands to the sidebar, and the sidebar to the panel of each view. */
export interface SecondarySidebarProps {
  /**
   * Not enough by itself: the column stays closed beside a view without a panel.
   */
  readonly open: boolean;
  /**
   * Lays the column over the content, of which it then leaves 48 pixels free instead of 480.
   */
  readonly overlay: boolean;
  readonly onClose: () => void;
  readonly onTodoSelect: (todo: TodoRecord) => void;
  readonly onTodoUpdated: () => void;
  readonly viewMode: WindowState['todoViewMode'];
  readonly onViewModeChange: (mode: WindowState['todoViewMode']) => void;
  readonly showCompleted: boolean;
  readonly onShowCompletedChange: (isShown: boolean) => void;
  readonly todoRefreshTrigger: number;
  readonly todoSortBy: WindowState['todoSortBy'];
  readonly onTodoSortByChange: (sortBy: WindowState['todoSortBy']) => void;
  readonly selectedDate: Date | null;
  readonly calendarRefreshTrigger: number;
  readonly calendarViewMode: WindowState['calendarViewMode'];
  /**
   * Swaps the list of notes for the trash.
   */
  readonly showDeleted: boolean;
  readonly onMultiSelectChange: (report: MultiSelectReport) => void;
  readonly onMultiSelectRefChange: (controller: MultiSelectController | null) => void;
}
