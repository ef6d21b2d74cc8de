import { LazyAiCommandCenter } from '../ai/commandCenter/LazyAiCommandCenter';
import { LazyNoteNavigator } from '../editor/navigator/LazyNoteNavigator';
import { PluginNotificationListener } from '../plugins/host/PluginNotificationListener';
import { LazyTodoEditDialog } from '../todos/dialogs/LazyTodoEditDialog';
import { TodoDialogHost } from '../todos/dialogs/TodoDialogHost';
import { lazily } from '../utils/lazily';
import { WidgetProbeHost } from '../widgets/probe/WidgetProbeHost';
import type { Slots } from './slotTypes';
import { SyncStatusIndicator } from './syncStatus/SyncStatusIndicator';
import { OnboardingTour } from './tour/OnboardingTour';

/**
 * The pieces of the main window that come from other areas, loaded when they are first drawn:
 * `TodoView: lazily(() => import('../todos/TodoView'), 'TodoView')`. Without its entry a piece is left out, and with it
 * every button, menu entry and key that would lead to it.
 */
export const slots: Slots = {
  Profile: lazily(() => import('../home/Profile'), 'Profile'),
  TodoView: lazily(() => import('../todos/TodoView'), 'TodoView'),
  CalendarView: lazily(() => import('../todos/calendar/CalendarView'), 'CalendarView'),
  TimelineView: lazily(() => import('../todos/timeline/TimelineView'), 'TimelineView'),
  AIChatView: lazily(() => import('../ai/chatView/AIChatView'), 'AIChatView'),
  PluginStore: lazily(() => import('../plugins/PluginStore'), 'PluginStore'),
  WidgetPage: lazily(() => import('../widgets/page/WidgetPage'), 'WidgetPage'),
  CreateTodoDialog: lazily(() => import('../todos/dialogs/CreateTodoDialog'), 'CreateTodoDialog'),
  TodoEditDialog: LazyTodoEditDialog,
  AiCommandCenter: LazyAiCommandCenter,
  NoteNavigator: LazyNoteNavigator,
  CommandPalette: lazily(() => import('./palette/CommandPalette'), 'CommandPalette'),
  ChristmasSnow: lazily(() => import('./decor/ChristmasSnow'), 'ChristmasSnow'),
  // These must hear the first request, and load what they show late themselves.
  TodoDialogHost,
  WidgetProbeHost,
  PluginNotificationListener,
  OnboardingTour,
  SyncStatusIndicator,
  promptClipUrl: async () => (await import('../clipper/promptClipUrl')).promptClipUrl(),
};
