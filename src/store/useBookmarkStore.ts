import { create } from 'zustand';
import { isRecord } from '../../common/isRecord';
import { StoredItem } from './StoredItem';

export interface NoteBookmark {
  readonly id: string;
  readonly label: string;
  /** What the place is found by: some of its text, or the source of a picture. */
  readonly anchorText: string;
  readonly createdAt: number;
}

type NoteId = number | string;

/** By the id of the note. A note without bookmarks has no key. */
type Bookmarks = Readonly<Record<string, readonly NoteBookmark[]>>;

interface BookmarkState {
  readonly bookmarks: Bookmarks;
  getBookmarks(noteId: NoteId | null): readonly NoteBookmark[];
  /** A note has one bookmark for one anchor. */
  addBookmark(
    noteId: NoteId | null,
    place: { readonly label?: string; readonly anchorText: string },
  ): NoteBookmark | null;
  removeBookmark(noteId: NoteId, bookmarkId: string): void;
  clearNoteBookmarks(noteId: NoteId): void;
  /** Those of a backup. */
  bringBack(stored: unknown): void;
  /** Keeps only the bookmarks of these notes. */
  cleanup(noteIds: readonly NoteId[]): void;
}

const ITEM_NAME = 'zezar-bookmarks';
const NONE: readonly NoteBookmark[] = [];
const item = new StoredItem({ name: ITEM_NAME });
let madeCount = 0;

/** The places that the user has marked in notes. They outlive the page, and their note. */
export const useBookmarkStore = create<BookmarkState>()((set, get) => {
  // Starts from what is stored: another window may have written since this one last heard of it.
  const change = (edit: (stored: Bookmarks) => Bookmarks) => {
    const bookmarks = edit(readStored());
    item.store({ bookmarks });
    set({ bookmarks });
  };
  const changeList = (noteId: NoteId, edit: (list: readonly NoteBookmark[]) => readonly NoteBookmark[]) =>
    change((stored) => withoutEmpty(Object.entries({ ...stored, [noteId]: edit(stored[noteId] ?? NONE) })));

  return {
    bookmarks: readStored(),
    getBookmarks: (noteId) => get().bookmarks[String(noteId)] ?? NONE,
    addBookmark: (noteId, { label, anchorText }) => {
      if (!noteId || !anchorText) return null;
      const createdAt = Date.now();
      const id = `bm_${createdAt.toString(36)}_${(madeCount++).toString(36)}`;
      const bookmark = { id, label: label || anchorText, anchorText, createdAt };
      changeList(noteId, (list) =>
        list.some((other) => other.anchorText === anchorText) ? list : [...list, bookmark],
      );
      return bookmark;
    },
    removeBookmark: (noteId, bookmarkId) =>
      changeList(noteId, (list) => list.filter(({ id }) => id !== bookmarkId)),
    clearNoteBookmarks: (noteId) => changeList(noteId, () => NONE),
    bringBack: (stored) => change(() => readBookmarks(stored)),
    cleanup: (noteIds) => {
      const kept = new Set(noteIds.map(String));
      change((stored) => withoutEmpty(Object.entries(stored).filter(([noteId]) => kept.has(noteId))));
    },
  };
});

globalThis.addEventListener?.('storage', ({ key }) => {
  if (key === ITEM_NAME || key === null) useBookmarkStore.setState({ bookmarks: readStored() });
});

function readStored(): Bookmarks {
  return readBookmarks(item.read()?.bookmarks);
}

/** Leaves out what is damaged. */
function readBookmarks(stored: unknown): Bookmarks {
  const lists = isRecord(stored) ? Object.entries(stored) : [];
  return withoutEmpty(
    lists.map(([noteId, list]) => [noteId, Array.isArray(list) ? list.filter(isBookmark) : NONE]),
  );
}

function withoutEmpty(lists: readonly (readonly [string, readonly NoteBookmark[]])[]): Bookmarks {
  return Object.fromEntries(lists.filter(([, list]) => list.length > 0));
}

function isBookmark(value: unknown): value is NoteBookmark {
  return (
    isRecord(value) &&
    [value.id, value.label, value.anchorText].every((text) => typeof text === 'string' && text !== '') &&
    typeof value.createdAt === 'number'
  );
}
