/*
 * Holds the state of a secondary window: what it was opened as, how it looks and at most one
 * loaded note. Setting the window up only selects a note id; `loadNote` then fetches the note and
 * fills the list. Saves, pin changes and updates from elsewhere pass through `replaceNote`, which
 * swaps the note of the same id. Calls to the core turn its failures into results, so callers
 * check the answer instead of catching errors.
 */
import { create } from 'zustand';
import { errorMessage } from '../../common/errorMessage';
import type { NoteChanges, NoteRecord, PageNote } from '../../common/types/notes/note';
import type { ResultWith } from '../../common/types/result';
import { findBridge } from '../api/bridge';
import { toPageNote } from './main/notes/noteList';
import { type SettingsCopy, toWhiteboardStyle } from './main/settingsCopy';

type StandaloneWindow = 'note' | 'todo' | 'widget' | 'home-card' | 'external-file' | 'focus' | 'reminder';

/** What the window was opened with. A note window has a `noteId`. */
interface StandaloneData {
  readonly noteId?: number;
  readonly minibarMode?: boolean;
  readonly [name: string]: unknown;
}

/**
 * Success carries the note as the core now has it, which may differ from the changes that were
 * sent.
 */
type SavedNote = ResultWith<{ readonly data: PageNote; readonly message?: string }>;

/** What a secondary window is and, if it shows a note, that note in the form in which the main store has its own. */
export interface StandaloneState
  extends Pick<SettingsCopy, 'editorMode' | 'theme' | 'primaryColor' | 'whiteboardStyle'> {
  readonly windowType: StandaloneWindow | null;
  readonly windowData: StandaloneData | null;
  readonly selectedNoteId: number | null;
  /** The window's one note. */
  readonly notes: readonly PageNote[];
  /** A secondary window shows none of the main window's views. */
  readonly currentView: null;
  readonly minibarMode: boolean;

  setWindowConfig(type: StandaloneWindow, data: StandaloneData): void;
  setSelectedNoteId(id: number | null): void;
  setTheme(theme: SettingsCopy['theme']): void;
  setPrimaryColor(color: string): void;
  setWhiteboardStyle(style: unknown): void;
  setEditorMode(mode: SettingsCopy['editorMode']): void;
  setMinibarMode(isMinibar: boolean): void;
  reset(): void;

  /** Null when the note can't be had. No action throws. */
  loadNote(id: number): Promise<PageNote | null>;
  updateNote(id: number, changes: NoteChanges): Promise<SavedNote>;
  autoSaveNote(id: number, changes: NoteChanges): Promise<SavedNote>;
  /** Whether it worked. */
  togglePinNote(id: number): Promise<boolean>;
  /** Takes in a note that was changed elsewhere, if it is the window's own. */
  applyIncomingNoteUpdate(note: NoteRecord): void;
}

export const useStandaloneStore = create<StandaloneState>()((set, get) => {
  // Swaps by id and never adds: while the list is empty or holds another note, the list's content
  // stays the same.
  const replaceNote = (note: PageNote) =>
    set(({ notes }) => ({ notes: notes.map((other) => (other.id === note.id ? note : other)) }));

  // Serves both `updateNote` and `autoSaveNote`. The note on show changes only after the core has
  // answered with the saved one, so after a failure the store still has the last known state.
  const save = async (id: number, changes: NoteChanges): Promise<SavedNote> => {
    const notes = findBridge()?.notes;
    if (!notes) return { success: false, error: 'API不可用' };
    try {
      const answer = await notes.update(id, changes);
      if (!answer.success || !answer.data) {
        // A success without the note proves nothing: the editor keeps its text and tries again.
        const error = answer.success ? '' : answer.error;
        // `||` rather than `??`, so that an empty error text also gives way to the general
        // message.
        return { success: false, error: error || '保存未返回已持久化的笔记，请重试' };
      }
      // Records from the core have another form than notes of the page: tags "a,b" become the list
      // ["a", "b"].
      const data = toPageNote(answer.data);
      replaceNote(data);
      return { success: true, data, message: answer.message };
    } catch (error) {
      console.error('更新笔记失败:', error);
      return { success: false, error: errorMessage(error) };
    }
  };

  return {
    windowType: null,
    windowData: null,
    selectedNoteId: null,
    notes: [],
    editorMode: 'wysiwyg',
    theme: 'system',
    primaryColor: '#1976d2',
    whiteboardStyle: 'neat',
    currentView: null,
    minibarMode: false,

    // Leaves `notes` alone, so the selected id can name a note that isn't loaded yet. A note
    // window without a `noteId` gets null.
    setWindowConfig: (windowType, windowData) =>
      set({
        windowType,
        windowData,
        selectedNoteId: windowType === 'note' ? (windowData.noteId ?? null) : null,
      }),
    setSelectedNoteId: (selectedNoteId) => set({ selectedNoteId }),
    setTheme: (theme) => set({ theme }),
    setPrimaryColor: (primaryColor) => set({ primaryColor }),
    // Takes any value and has it turned into a known style before it is stored, unlike the typed
    // setters around it.
    setWhiteboardStyle: (style) => set({ whiteboardStyle: toWhiteboardStyle(style) }),
    setEditorMode: (editorMode) => set({ editorMode }),
    setMinibarMode: (minibarMode) => set({ minibarMode }),
    // Forgets the window and its note but keeps theme, colour, editor mode, whiteboard style and
    // `minibarMode`.
    reset: () => set({ windowType: null, windowData: null, selectedNoteId: null, notes: [] }),

    // Replaces the list with this one note and selects it in the same update, so nobody sees one
    // without the other. When the note can't be had, the earlier note and selection stay.
    loadNote: async (id) => {
      try {
        // Without a bridge the chain yields undefined, which the next line treats like a refusal.
        const answer = await findBridge()?.notes?.getById(id);
        if (!answer?.success || !answer.data) return null;
        const note = toPageNote(answer.data);
        set({ notes: [note], selectedNoteId: note.id });
        return note;
      } catch (error) {
        console.error('加载笔记失败:', error);
        return null;
      }
    },
    updateNote: save,
    autoSaveNote: save,
    togglePinNote: async (id) => {
      try {
        const answer = await findBridge()?.notes?.togglePin(id);
        if (!answer?.success) return false;
        // Looked up after the wait, so that an update which arrived meanwhile isn't overwritten
        // with an older copy.
        const note = get().notes.find((other) => other.id === id);
        // The note from the core wins. Without one, the pin of the note at hand is flipped between
        // 0 and 1; if that note isn't here either, the call still counts as successful.
        if (answer.data) replaceNote(toPageNote(answer.data));
        else if (note) replaceNote({ ...note, is_pinned: note.is_pinned ? 0 : 1 });
        return true;
      } catch (error) {
        console.error('切换笔记置顶状态失败:', error);
        return false;
      }
    },
    // Goes by the selected id, not by the list.
    applyIncomingNoteUpdate: (note) => {
      if (note && note.id === get().selectedNoteId) replaceNote(toPageNote(note));
    },
  };
});
