/*
 * Decides which components the toolbar holds for a view. `findViewTools` first asks whether the id
 * is a widget's, then looks in the table of known views, and takes any other id for a plugin's
 * view. It hands back components, not elements, so the caller must render them with the toolbar's
 * props.
 */
import type { ComponentType } from 'react';
import { parseWidgetViewId } from '../../store/widgets/widgetViews';
import type { AppToolbarProps } from './appToolbarProps';
import { CalendarActions, CalendarModes, CalendarMonth } from './CalendarTools';
import { NewChatButton } from './NewChatButton';
import { NewNoteButton, NoteActions, NoteExtras } from './NoteTools';
import { TimelineLatest, TimelineRange } from './TimelineTools';
import { TodoActions, TodoExtras, TodoModes } from './TodoTools';
import { WidgetActions, WidgetExtras } from './WidgetTools';

/** What the toolbar holds for a view. */
interface ViewTools {
  /** Unless it is false, a button shows and hides the sidebar. */
  readonly hasSidebar?: boolean;
  readonly Left?: ComponentType<AppToolbarProps>;
  readonly Center?: ComponentType<AppToolbarProps>;
  readonly Right?: ComponentType<AppToolbarProps>;
}

/**
 * Even an empty entry matters: without it `settings` would fall back to the plugin tools and show
 * a button for a new note.
 */
const TOOLS: Readonly<Record<string, ViewTools>> = {
  notes: { Left: NoteActions, Right: NoteExtras },
  todo: { Left: TodoActions, Center: TodoModes, Right: TodoExtras },
  calendar: { Left: CalendarActions, Center: CalendarModes, Right: CalendarMonth },
  timeline: { Center: TimelineRange, Right: TimelineLatest },
  settings: {},
  plugins: {},
  ai: { Left: NewChatButton },
};

const WIDGET_TOOLS: ViewTools = { hasSidebar: false, Left: WidgetActions, Right: WidgetExtras };
const PLUGIN_VIEW_TOOLS: ViewTools = { Left: NewNoteButton };

export function findViewTools(viewId: string): ViewTools {
  // Widget ids aren't in the table, so they must be caught here or they would count as plugin
  // views.
  if (parseWidgetViewId(viewId) !== null) return WIDGET_TOOLS;
  // `Object.hasOwn` keeps out inherited names: an id such as `constructor` gets the plugin tools,
  // not a function of the prototype.
  return Object.hasOwn(TOOLS, viewId) ? (TOOLS[viewId] ?? PLUGIN_VIEW_TOOLS) : PLUGIN_VIEW_TOOLS;
}
