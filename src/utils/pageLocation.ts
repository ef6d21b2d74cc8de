type NoteId = string | number;

/** What the main page's store tells of the screen. */
interface MainWindowView {
  readonly currentView?: string | null;
  readonly selectedNoteId?: NoteId | null;
  readonly noteTrashOpen?: boolean;
}

/** Where the user is. */
export interface PageLocation {
  readonly view: string;
  readonly label: string;
  /** The note on the screen. */
  readonly noteId: string | null;
}

/** The part of a context package that tells the assistant about the screen. */
export interface LocatedContext {
  location?: { readonly view: string; readonly label: string; readonly noteOpen: boolean };
  currentNote?: { readonly id: NoteId; visible?: boolean };
}

export const PAGE_VIEW_LABELS: Readonly<Record<string, string>> = {
  notes: '笔记',
  todo: '待办',
  calendar: '日历',
  timeline: '时间线',
  ai: 'AI 助手',
  settings: '设置',
  plugins: '插件',
  profile: '个人资料',
  graph: '关系图',
};

/** Whether the list and the editor of the notes are in sight. */
export function showsNotes({ currentView, noteTrashOpen }: MainWindowView): boolean {
  return currentView === 'notes' && !noteTrashOpen;
}

/** The selection stays when the user leaves the notes, but the note is gone from the screen. */
export function selectVisibleNoteId(state: MainWindowView): NoteId | null {
  return showsNotes(state) ? (state.selectedNoteId ?? null) : null;
}

export function currentPageLocation(state: MainWindowView): PageLocation {
  const view = state.currentView || 'notes';
  const isTrash = view === 'notes' && !!state.noteTrashOpen;
  return {
    view,
    label: isTrash ? '回收站' : (PAGE_VIEW_LABELS[view] ?? view),
    noteId: toText(selectVisibleNoteId(state)),
  };
}

/** For a window that shows one note. */
export function standaloneNoteLocation(noteId: NoteId | null | undefined): PageLocation {
  return { view: 'note-window', label: '独立笔记窗口', noteId: toText(noteId) };
}

/** Writes the location into the package and gives it back. */
export function withPageLocation<Context extends LocatedContext>(
  context: Context,
  location: PageLocation | null | undefined,
): Context {
  if (!location) return context;
  const { view, label, noteId } = location;
  context.location = { view, label, noteOpen: noteId !== null };
  if (context.currentNote) context.currentNote.visible = String(context.currentNote.id) === noteId;
  return context;
}

function toText(noteId: NoteId | null | undefined): string | null {
  return noteId === null || noteId === undefined || noteId === '' ? null : String(noteId);
}
