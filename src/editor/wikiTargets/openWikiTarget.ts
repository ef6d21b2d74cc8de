import type { PageNote } from '../../../common/types/notes/note';
import { findWikiTarget } from '../../markdown/links/findWikiTarget';
import { followUser } from '../../store/followUser';
import type { NoteState } from '../../store/main/notes/noteState';

/** What a click on a wiki link needs of the window that it happens in. */
export interface WikiTargetWindow {
  readonly selectedNoteId: PageNote['id'] | null;
  /** All notes with the title, however it is written. */
  readonly findNotes: (title: string) => Promise<readonly PageNote[]>;
  readonly selectNote: (id: PageNote['id']) => void;
  /** Missing where no note can be created. */
  readonly createNote?: NoteState['createNote'];
  readonly jumpToSection: (name: string, isNextNote?: boolean) => void;
  /** Tells the user that there is no such note. */
  readonly warnNotFound: (title: string) => void;
}

/** A second click on a link must not make a second note. */
const beingOpened = new Set<string>();

/** Shows the note that a wiki link leads to, and the section if the link names one. A missing note is created. */
export async function openWikiTarget(
  title: string,
  section: string | null | undefined,
  window: WikiTargetWindow,
): Promise<void> {
  if (!title || beingOpened.has(title)) return;
  beingOpened.add(title);
  const hasGoneOn = followUser();
  try {
    const note = findWikiTarget(await window.findNotes(title), title) ?? (await createNote(title, window));
    if (!note) window.warnNotFound(title);
    if (!note || hasGoneOn()) return;
    window.selectNote(note.id);
    if (section) window.jumpToSection(section, note.id !== window.selectedNoteId);
  } catch (error) {
    console.error('Auto-create wiki target note failed:', error);
    window.warnNotFound(title);
  } finally {
    beingOpened.delete(title);
  }
}

async function createNote(title: string, window: WikiTargetWindow): Promise<PageNote | undefined> {
  const fields = { title, content: '', tags: [], note_type: 'markdown', selectAfterCreate: false } as const;
  const answer = await window.createNote?.(fields);
  if (answer?.success) return answer.data;
  console.warn(`Failed to auto-create wiki target note: ${title}`);
  return undefined;
}
