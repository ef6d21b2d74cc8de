import Box from '@mui/material/Box';
import type { ComponentType } from 'react';
import type { CardTarget } from '../../common/types/widgets/desktopCard';
import { getNoteByIdApi } from '../api/notes';
import { LazyMarkdownPreview } from '../markdown/preview/LazyMarkdownPreview';
import { followUser } from '../store/followUser';
import { toPageNote } from '../store/main/notes/noteList';
import { flushEditorSaves } from '../store/saving/saveBarrier';
import { useStore } from '../store/useStore';
import { parseWidgetViewId } from '../store/widgets/widgetViews';
import { type LateComponent, lazily } from '../utils/lazily';
import { pause } from '../utils/time/pause';
import { useTrashShown } from './layout/shownView';
import { collapseSidebar } from './layout/sidebarState';
import { useWindowStore, windowSetters } from './layout/useWindowStore';
import { announceTodoChange, editTodo, refreshTodoLists } from './layout/windowTodos';
import {
  askForAllTodos,
  CalendarDayNotesPanel,
  CalendarDayTodosPanel,
  ConversationHistory,
  SectionList,
  StoreFilterPanel,
  TimelineFilterPanel,
  TodoList,
  TrashNoteList,
} from './sidebar/latePanels';
import { waitForFirstPicture } from './startup/firstPicture';
import { WidgetControls, WidgetMenu } from './toolbar/WidgetTools';

interface View {
  /** Fills the content pane. */
  readonly Screen: ComponentType;
  /** Once it has been opened, it is only hidden while another view is current: what happens in it goes on. */
  readonly isKept?: boolean;
  /** What is being typed in a note may be the name of one. */
  readonly showsTodos?: boolean;
  /** What the screen and the panel beside it consist of. */
  readonly pieces: readonly Pick<LateComponent<never>, 'load'>[];
}

/** Where the user's name and picture are set. */
const LOOK_SETTINGS_TAB = 1;
const LONGEST_SAVE_MS = 300;

/** The window's frame comes first: a screen brings large libraries along. */
const lazyScreen: typeof lazily = (load, name, ask) =>
  lazily(
    async () => {
      await waitForFirstPicture();
      return load();
    },
    name,
    ask,
  );

const NoteEditor = lazyScreen(() => import('../editor/NoteEditor'), 'NoteEditor');
const Profile = lazyScreen(
  () => import('../home/Profile'),
  'Profile',
  async () => (await import('../home/askForHomeData')).askForHomeData(),
);
const TodoView = lazyScreen(
  () => import('../todos/TodoView'),
  'TodoView',
  async () => {
    const { askForBoardTodos } = await import('../todos/board/useBoardTodos');
    await askForBoardTodos(useWindowStore.getState().todoShowCompleted);
  },
);
const CalendarView = lazyScreen(() => import('../todos/calendar/CalendarView'), 'CalendarView');
const TimelineView = lazyScreen(
  () => import('../todos/timeline/TimelineView'),
  'TimelineView',
  askForAllTodos,
);
const AIChatView = lazyScreen(() => import('../ai/chatView/AIChatView'), 'AIChatView');
const PluginStore = lazyScreen(
  () => import('../plugins/PluginStore'),
  'PluginStore',
  async () => (await import('../plugins/store/usePluginLists')).askForPlugins(),
);
const Settings = lazyScreen(
  () => import('../settings/Settings'),
  'Settings',
  async () => (await import('../settings/tabs')).TABS[useStore.getState().settingsTabValue]?.load(),
);
export const WidgetPage = lazyScreen(() => import('../widgets/page/WidgetPage'), 'WidgetPage');
const TrashNotePreview = lazyScreen(() => import('./trash/TrashNotePreview'), 'TrashNotePreview');

/** The screens that come with the program. Each is loaded when it is first drawn. */
export const VIEWS: Readonly<Record<string, View>> = {
  profile: { Screen: HomeScreen, showsTodos: true, pieces: [Profile] },
  notes: { Screen: NotesScreen, pieces: [NoteEditor] },
  todo: { Screen: TodoScreen, showsTodos: true, pieces: [TodoView, TodoList] },
  calendar: {
    Screen: CalendarScreen,
    showsTodos: true,
    // The month shows the same todos as the panel of the day, which asks for them.
    pieces: [CalendarView, CalendarDayTodosPanel, CalendarDayNotesPanel],
  },
  timeline: {
    Screen: () => <TimelineView onTodoUpdated={announceTodoChange} />,
    showsTodos: true,
    pieces: [TimelineView, TimelineFilterPanel],
  },
  ai: {
    Screen: () => <AIChatView onTodoUpdated={announceTodoChange} />,
    isKept: true,
    pieces: [AIChatView, ConversationHistory],
  },
  settings: { Screen: Settings, pieces: [Settings, SectionList] },
  plugins: { Screen: PluginStoreScreen, pieces: [PluginStore, StoreFilterPanel] },
};

/** Gets what the view needs to appear whole. Answers nothing when it can be drawn at once. */
export function prepareView(viewId: string): Promise<unknown> | undefined {
  const widgetId = parseWidgetViewId(viewId);
  if (widgetId !== null) return prepareWidgetPage(widgetId);
  const { pieces = [], showsTodos } = VIEWS[viewId] ?? {};
  return showsTodos ? saveTyped().then(() => loadAll(pieces)) : loadAll(pieces);
}

/** The view tells by itself of what is saved later. */
async function saveTyped(): Promise<void> {
  await Promise.race([flushEditorSaves().catch(() => undefined), pause(LONGEST_SAVE_MS)]);
}

async function prepareWidgetPage(widgetId: string): Promise<void> {
  const { askForWidgetPage } = await import('../widgets/instanceHooks');
  await Promise.all([loadAll([WidgetPage, WidgetControls, WidgetMenu]), askForWidgetPage(widgetId)]);
}

export function prepareTrash(): Promise<unknown> | undefined {
  void LazyMarkdownPreview.load(); // For the first note that is looked at there.
  return loadAll([TrashNoteList, TrashNotePreview]);
}

function loadAll(pieces: View['pieces']): Promise<unknown> | undefined {
  const waits = pieces.map((piece) => piece.load());
  return waits.some(Boolean) ? Promise.all(waits) : undefined;
}

export function openView(viewId: string): void {
  useStore.getState().setCurrentView(viewId);
}

/** What a card on the desktop or on the home page leads to. */
export function openTarget({ pluginStore, filterBy, view, noteId, search, focusTodoId }: CardTarget): void {
  const { openPluginStore, setTodoNavigationRequest, setNoteTrashOpen, openNoteSearch } = useStore.getState();
  if (pluginStore) {
    openPluginStore({ type: 'plugin', tab: 'installed' });
    return;
  }
  if (filterBy) setTodoNavigationRequest({ filterBy, viewMode: 'focus', showCompleted: false });
  if (focusTodoId !== undefined) {
    const autoStart = focusTodoId !== null;
    setTodoNavigationRequest({ viewMode: 'focus', filterBy: 'all', todoId: focusTodoId, autoStart });
  }
  // The trash would stand in the place of the notes.
  if (view === 'notes') setNoteTrashOpen(false);
  if (view) openView(view);
  if (search !== undefined) openNoteSearch(search);
  if (noteId !== undefined) selectNote(noteId).catch((error) => console.error('打开笔记失败:', error));
}

/** The editor shows only notes that the page holds, and a search may have left this one out. */
async function selectNote(noteId: number): Promise<void> {
  const hasGoneOn = followUser();
  const { notes, holdNotes, setSelectedNoteId } = useStore.getState();
  if (!notes.some(({ id }) => id === noteId)) {
    const note = await getNoteByIdApi(noteId);
    if (note.is_deleted) return;
    holdNotes([toPageNote(note)]);
  }
  if (!hasGoneOn()) setSelectedNoteId(noteId);
}

function HomeScreen() {
  return <Profile onOpenTarget={openTarget} onEditProfile={openLookSettings} />;
}

function openLookSettings(): void {
  useStore.getState().setSettingsTabValue(LOOK_SETTINGS_TAB);
  openView('settings');
}

/** The open note, or the one that is looked at in the trash. */
function NotesScreen() {
  return useTrashShown() ? <TrashNotePreview /> : <NoteEditor onCollapseSidebar={collapseSidebar} />;
}

function TodoScreen() {
  const { todoViewMode, todoShowCompleted, todoRefreshCount } = useWindowStore();
  return (
    <TodoView
      viewMode={todoViewMode}
      onViewModeChange={windowSetters.setTodoViewMode}
      showCompleted={todoShowCompleted}
      onShowCompletedChange={windowSetters.setTodoShowCompleted}
      onRefresh={refreshTodoLists}
      onTodoSelect={editTodo}
      refreshTrigger={todoRefreshCount}
    />
  );
}

function CalendarScreen() {
  const state = useWindowStore();
  return (
    <CalendarView
      currentDate={state.calendarDate}
      onDateChange={windowSetters.setCalendarDate}
      selectedDate={state.calendarSelectedDate}
      onSelectedDateChange={windowSetters.setCalendarSelectedDate}
      onTodoSelect={editTodo}
      onTodoUpdated={announceTodoChange}
      refreshToken={state.calendarRefreshCount}
      showCompleted={state.calendarShowCompleted}
      viewMode={state.calendarViewMode}
    />
  );
}

function PluginStoreScreen() {
  return (
    <Box sx={{ height: '100%', padding: '24px 24px 0' }}>
      <PluginStore />
    </Box>
  );
}
