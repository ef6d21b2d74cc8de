import { keepPlace } from '../scrollPlaces';
import type { TrashState } from './notes/noteState';
import type { Setters, Slice } from './slice';

interface NavigationFields {
  /** "notes", "todo", "settings" and so on, `widget:<id>`, or the view of a plugin. */
  readonly currentView: string;
  readonly settingsTabValue: number;
  /** Lists open with their filters. */
  readonly filtersDefaultVisible: boolean;
  readonly noteNavigatorOpen: boolean;
}

interface TodoNavigation {
  readonly filterBy: string;
  readonly viewMode: string;
  readonly showCompleted: boolean;
  readonly todoId: number | null;
  /** Begin to focus on the todo. */
  readonly autoStart: boolean;
  /** Milliseconds, as in the other requests. */
  readonly requestedAt: number;
}

interface NoteSearchRequest {
  readonly query: string;
  readonly requestedAt: number;
}

/** What the window shows, and what one screen asks of another. */
export interface Navigation extends NavigationFields, Setters<NavigationFields> {
  readonly sidebarOpen: boolean;
  /** Asks the graph view to show a note. */
  readonly graphFocusRequest: { readonly noteId: number; readonly at: number } | null;
  readonly todoNavigationRequest: TodoNavigation | null;
  readonly noteSearchRequest: NoteSearchRequest | null;

  toggleSidebar(): void;
  setTodoNavigationRequest(request: Partial<Omit<TodoNavigation, 'requestedAt'>> | null): void;
  /** Whoever consumes a request is the only one to get it. */
  consumeTodoNavigationRequest(): TodoNavigation | null;
  openNoteSearch(query: string): void;
  consumeNoteSearchRequest(): NoteSearchRequest | null;
}

export const createNavigation: Slice<Navigation, Pick<TrashState, 'noteTrashOpen'>> = (set, get) => ({
  currentView: 'notes',
  settingsTabValue: 0,
  filtersDefaultVisible: true,
  noteNavigatorOpen: false,
  sidebarOpen: true,
  graphFocusRequest: null,
  todoNavigationRequest: null,
  noteSearchRequest: null,

  // Whoever asks for the notes in their trash wants to leave that.
  setCurrentView: (currentView) =>
    set(
      currentView === 'notes' && get().currentView === 'notes' ? { noteTrashOpen: false } : { currentView },
    ),
  setSettingsTabValue: (settingsTabValue) => {
    keepPlace(`settings ${settingsTabValue}`, 0); // Whoever chooses a tab wants to see its beginning.
    set({ settingsTabValue });
  },
  setFiltersDefaultVisible: (filtersDefaultVisible) => set({ filtersDefaultVisible }),
  setNoteNavigatorOpen: (isOpen) => set({ noteNavigatorOpen: Boolean(isOpen) }),
  toggleSidebar: () => set({ sidebarOpen: !get().sidebarOpen }),

  setTodoNavigationRequest: (request) =>
    set({
      todoNavigationRequest: request && {
        filterBy: request.filterBy ?? 'all',
        viewMode: request.viewMode ?? 'focus',
        showCompleted: request.showCompleted === true,
        todoId: request.todoId ?? null,
        autoStart: Boolean(request.autoStart),
        requestedAt: Date.now(),
      },
    }),
  consumeTodoNavigationRequest: () => {
    const request = get().todoNavigationRequest;
    if (request) set({ todoNavigationRequest: null });
    return request;
  },

  openNoteSearch: (query) =>
    set({
      currentView: 'notes',
      noteSearchRequest: { query: String(query ?? ''), requestedAt: Date.now() },
    }),
  consumeNoteSearchRequest: () => {
    const request = get().noteSearchRequest;
    if (request) set({ noteSearchRequest: null });
    return request;
  },
});
