import type { PageNote } from '../../../common/types/notes/note';
import { findLinkedNote } from '../../markdown/links/findWikiTarget';
import { followUser } from '../../store/followUser';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import type { NoteState } from '../../store/main/notes/noteState';
import { useStore } from '../../store/useStore';

/** What a click on a wiki link does in the window that it happens in. */
export interface WikiTargetWindow {
  readonly selectedNoteId: PageNote['id'] | null;
  readonly selectNote: (id: PageNote['id'], isUnwritten: boolean) => void;
  readonly createNote: NoteState['createNote'];
  readonly jumpToSection: (name: string, isNextNote?: boolean) => void;
  /** Tells the user where the note is. */
  readonly offerTrashed: (note: PageNote) => void;
  /** Tells the user that there is no such note, and none could be made. */
  readonly warnNotFound: (title: string) => void;
}

/** A second click on a link must not make a second note. */
const beingOpened = new Set<string>();

/**
 * Shows the note that a wiki link leads to, and the section if the link names one. A missing note is created, but not beside
 * one in the trash: its text would seem to be lost.
 */
export async function openWikiTarget(link: string, window: WikiTargetWindow): Promise<void> {
  if (!link || beingOpened.has(link)) return;
  beingOpened.add(link);
  const hasGoneOn = followUser();
  const { holdNotes, loadTrash } = useStore.getState();
  try {
    const { target, section, note: found } = findLinkedNote(await readAllNotes(), link);
    const trashed = found ? undefined : findLinkedNote(await loadTrash(), link).note;
    if (trashed) return window.offerTrashed(trashed);

    const note = found ?? (await createNote(target, window));
    if (!note) window.warnNotFound(target);
    if (!note || hasGoneOn()) return;
    // The editor saves into notes that the page holds, and the list may leave this one out.
    holdNotes([note]);
    window.selectNote(note.id, !note.content);
    if (section) window.jumpToSection(section, note.id !== window.selectedNoteId);
  } catch (error) {
    console.error('Auto-create wiki target note failed:', error);
    window.warnNotFound(link);
  } finally {
    beingOpened.delete(link);
  }
}

async function createNote(title: string, window: WikiTargetWindow): Promise<PageNote | undefined> {
  const fields = { title, content: '', tags: [], note_type: 'markdown', selectAfterCreate: false } as const;
  const answer = await window.createNote(fields);
  if (answer.success) return answer.data;
  console.warn(`Failed to auto-create wiki target note: ${title}`);
  return undefined;
}
