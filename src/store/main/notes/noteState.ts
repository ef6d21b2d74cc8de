import type {
  BatchTaggingReport,
  NewNote,
  NoteChanges,
  NoteListOptions,
  NoteRecord,
  PageNote,
} from '../../../../common/types/notes/note';
import type { TrashPolicy, TrashRetentionDays } from '../../../../common/types/notes/trash';
import type { Done, Failure, ResultWith } from '../../../../common/types/result';
import type { searchNotesApi } from '../../../api/search';

type NoteId = PageNote['id'];
type SavedNote = ResultWith<{ readonly data: PageNote; readonly message?: string }>;

export interface RemovalOptions {
  /** Takes over the selection from a removed note. Null selects nothing; without it a neighbour is chosen. */
  readonly nextNoteId?: NoteId | null;
}

/** The notes of the page. No action throws: a failure is an answer, with a text for the user. */
export interface NoteState {
  /** Pinned ones first, then the latest changes, as of the last load. Later changes leave a note in its place. */
  readonly notes: readonly PageNote[];
  readonly selectedNoteId: NoteId | null;
  readonly searchQuery: string;
  /** How much is drawn on each whiteboard. */
  readonly whiteboardElementCounts: Readonly<Record<NoteId, number>>;
  /** The first notes are on their way. */
  readonly isLoading: boolean;

  setSelectedNoteId(id: NoteId | null): void;
  setSearchQuery(query: string): void;
  setLoading(isLoading: boolean): void;

  /** With `deleted` it loads the trash and answers it. */
  loadNotes(
    options?: NoteListOptions & { readonly deleted?: boolean },
  ): Promise<readonly PageNote[] | undefined>;
  /** Puts the matches in the place of the notes. */
  searchNotes(query: string): ReturnType<typeof searchNotesApi>;
  createNote(options?: NewNote & { readonly selectAfterCreate?: boolean }): Promise<SavedNote>;
  updateNote(id: NoteId, changes: NoteChanges): Promise<SavedNote>;
  togglePinNote(id: NoteId): Promise<SavedNote>;
  /** Lets the links of all notes follow a new title. Answers how many notes were to change. */
  renameWikiLinks(oldTitle: string, newTitle: string): Promise<ResultWith<{ readonly affected: number }>>;
  batchSetTags(
    noteIds: readonly NoteId[],
    tags: readonly string[],
    replaceMode?: boolean,
  ): Promise<ResultWith<{ readonly data: BatchTaggingReport }>>;

  /** Takes in notes that the core has pushed. New ones come first. */
  upsertNotesFromMain(notes?: readonly NoteRecord[]): void;
  /** Adds those that the list lacks, as it does while it shows what a search has found. */
  holdNotes(notes: readonly PageNote[]): void;
  /** Only for a note that the page holds. */
  updateNoteInList(change: Partial<NoteRecord> & Pick<NoteRecord, 'id'>): void;
}

export interface TrashState {
  /** The latest deletion first. */
  readonly trashNotes: readonly PageNote[];
  /** There was an attempt to load them. */
  readonly trashLoaded: boolean;
  readonly noteTrashOpen: boolean;
  readonly trashPolicy: TrashPolicy | null;
  readonly selectedTrashNoteId: NoteId | null;

  setNoteTrashOpen(isOpen: boolean): void;
  setSelectedTrashNoteId(id: NoteId | null): void;

  loadTrash(): Promise<readonly PageNote[]>;
  deleteNote(id: NoteId, options?: RemovalOptions): Promise<Done | Failure>;
  batchDeleteNotes(ids: readonly NoteId[], options?: RemovalOptions): Promise<Done | Failure>;
  permanentDeleteNote(id: NoteId, options?: RemovalOptions): Promise<Done | Failure>;
  batchPermanentDeleteNotes(ids: readonly NoteId[], options?: RemovalOptions): Promise<Done | Failure>;
  restoreNote(id: NoteId): Promise<Done | Failure>;
  batchRestoreNotes(ids: readonly NoteId[]): Promise<Done | Failure>;
  emptyTrash(): Promise<ResultWith<{ readonly count: number }>>;
  setTrashRetention(days: TrashRetentionDays): Promise<ResultWith<{ readonly purged: number }>>;
}
