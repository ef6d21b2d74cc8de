import type { NoteRecord, PageNote } from '../../../common/types/note';
import { ALL_NOTES, getAllNotesApi, getNoteByIdApi } from '../../api/notes';
import { toPageNote } from '../../store/main/notes/noteList';
import { useStore } from '../../store/useStore';
import { useLinkGraphStore } from '../../utils/links/linkGraphStore';
import { isSameTitle } from './findWikiTarget';

/**
 * Looks through all notes of the main window. While its list shows what a search has found, the others come from the core.
 * They join the list, because the editor shows only notes that the page holds.
 */
export async function findNotesByTitle(title: string): Promise<readonly PageNote[]> {
  const { notes, upsertNotesFromMain } = useStore.getState();
  const listed = notes.filter((note) => isSameTitle(note.title, title));
  const unlisted = await loadUnlisted(title, new Set(notes.map(({ id }) => id)));
  // The index may lag behind the notes, and a note that nobody finds would be created a second time.
  const others = listed.length + unlisted.length > 0 ? unlisted : await loadFromAll(title);
  upsertNotesFromMain(others);
  return [...listed, ...others.map(toPageNote)];
}

async function loadUnlisted(title: string, listed: ReadonlySet<PageNote['id']>): Promise<NoteRecord[]> {
  const { titleById } = useLinkGraphStore.getState();
  const titled = [...titleById].filter(([id, other]) => !listed.has(id) && isSameTitle(other, title));
  const loaded = await Promise.all(titled.map(([id]) => getNoteByIdApi(id).catch(() => undefined)));
  return loaded.filter((note) => note !== undefined).filter((note) => isTarget(note, title));
}

async function loadFromAll(title: string): Promise<NoteRecord[]> {
  const { notes } = await getAllNotesApi({ limit: ALL_NOTES });
  return notes.filter((note) => isTarget(note, title));
}

function isTarget(note: NoteRecord, title: string): boolean {
  return !note.is_deleted && isSameTitle(note.title, title);
}
