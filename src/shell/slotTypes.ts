import type { ComponentType } from 'react';
import type { ClipResult } from '../../common/types/clip';
import type { TagRecord } from '../../common/types/tag';
import type { TodoRecord } from '../../common/types/todo';
import type { ProfileProps } from '../home/Profile';
import type { CalendarViewProps } from '../todos/calendar/CalendarView';
import type { CreateTodoDialogProps } from '../todos/dialogs/CreateTodoDialog';
import type { TodoEditDialogProps } from '../todos/dialogs/TodoEditDialog';
import type { TodoFormValues } from '../todos/form/todoFormValues';
import type { TodoViewProps } from '../todos/TodoView';
import type { MultiSelectController, MultiSelectReport } from '../ui/lists/multiSelection';
import type { WindowState } from './layout/useWindowStore';

/** What other areas can add to the main window, and what the window hands to each piece. */
export interface Slots {
  // In the content pane
  readonly TodoView?: ComponentType<TodoViewProps>;
  readonly CalendarView?: ComponentType<CalendarViewProps>;
  readonly TimelineView?: ComponentType<TodoFollower>;
  readonly AIChatView?: ComponentType<TodoFollower>;
  readonly Profile?: ComponentType<ProfileProps>;
  readonly PluginStore?: ComponentType;
  readonly WidgetPage?: ComponentType<{ readonly widgetId: string }>;

  // On the title bar
  readonly SyncStatusIndicator?: ComponentType;

  // Above everything
  readonly CreateTodoDialog?: ComponentType<CreateTodoDialogProps>;
  readonly TodoEditDialog?: ComponentType<TodoEditDialogProps>;
  readonly CommandPalette?: ComponentType<CommandPaletteProps>;
  readonly AiCommandCenter?: ComponentType<Openable & TodoFollower & InFullScreen>;
  readonly NoteNavigator?: ComponentType<NoteNavigatorProps>;
  readonly OnboardingTour?: ComponentType<{ readonly ready: boolean }>;
  readonly ChristmasSnow?: ComponentType;
  /**
   * Takes no props, so the window can't open it through them; it has to hear of requests by
   * itself.
   */
  readonly TodoDialogHost?: ComponentType;
  readonly WidgetProbeHost?: ComponentType;
  readonly PluginNotificationListener?: ComponentType;

  // For the command palette
  /** Asks for an address and clips its page; null when that was cancelled or has failed. */
  readonly promptClipUrl?: () => Promise<ClipResult | null>;
}

interface TodoFollower {
  readonly onTodoUpdated: () => void;
}

/**
 * The owner holds the state. A piece can't close itself, but asks for it through `onClose`.
 */
interface Openable {
  readonly open: boolean;
  readonly onClose: () => void;
}

/** The editor in full screen covers everything outside it, so a panel has to be drawn inside. */
interface InFullScreen {
  readonly portalContainer: Element | null;
}

/**
 * Derived from the report of a multi-selection, so that ids can go from a list into a dialog and
 * back without conversion.
 */
type ItemIds = MultiSelectReport['selectedIds'];

/**
 * The toolbar is controlled from outside: the values come in as props, and each change goes out
 * through a callback.
 */
export interface AppToolbarProps {
  readonly onToggleSidebar: () => void;
  readonly sidebarOpen: boolean;
  readonly showDeleted: boolean;
  readonly onToggleDeleted: () => void;
  readonly currentView: string;
  readonly todoViewMode: WindowState['todoViewMode'];
  readonly onTodoViewModeChange: (mode: WindowState['todoViewMode']) => void;
  readonly todoShowCompleted: boolean;
  readonly onTodoShowCompletedChange: (isShown: boolean) => void;
  /**
   * The presets may hold any part of the form's values, or be left out altogether.
   */
  readonly onCreateTodo: (presets?: Partial<TodoFormValues>) => void;
  readonly calendarCurrentDate: Date;
  readonly onCalendarDateChange: (date: Date) => void;
  readonly calendarShowCompleted: boolean;
  readonly onCalendarShowCompletedChange: (isShown: boolean) => void;
  /**
   * Null when no day is selected, whereas `calendarCurrentDate` always holds a date.
   */
  readonly selectedDate: Date | null;
  readonly onSelectedDateChange: (date: Date | null) => void;
  readonly calendarViewMode: WindowState['calendarViewMode'];
  readonly onCalendarViewModeChange: (mode: WindowState['calendarViewMode']) => void;
}

/**
 * Has the same members as the interface of this name in sidebar/secondarySidebarProps.ts, with
 * `onTodoUpdated` inherited. The sidebar and its panels import that other one, so a member added
 * only here doesn't reach them.
 */
export interface SecondarySidebarProps extends TodoFollower {
  readonly open: boolean;
  readonly overlay: boolean;
  readonly onClose: () => void;
  readonly onTodoSelect: (todo: TodoRecord) => void;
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
  readonly showDeleted: boolean;
  readonly onMultiSelectChange: (report: MultiSelectReport) => void;
  readonly onMultiSelectRefChange: (controller: MultiSelectController | null) => void;
}

export interface CommandPaletteProps extends Openable {
  /** A command that leads to a missing piece is not offered. */
  readonly slots: Slots;
}

export interface BatchTagDialogProps extends Openable {
  readonly noteIds: ItemIds;
  /**
   * A function rather than a list, so the dialog can ask for the tags when it needs them.
   */
  readonly getAllTags: () => Promise<readonly TagRecord[]>;
  readonly onConfirm: (choice: TagChoice) => void;
}

/**
 * Repeats the ids of the notes, so whoever receives the choice needn't remember which notes the
 * dialog was opened for.
 */
export interface TagChoice {
  readonly tags: readonly string[];
  readonly replaceMode: boolean;
  readonly noteIds: ItemIds;
}

export interface NoteNavigatorProps extends Openable, InFullScreen {
  /**
   * Can be null although `noteContent` is always a string, so the piece must cope without an id.
   */
  readonly noteId: number | null;
  readonly noteContent: string;
  /** Where its place is stored. */
  readonly positionPersistKey: string;
}
