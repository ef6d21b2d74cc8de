import type { NoteItem } from '../../../common/types/sync/sync';
import type { NoteService } from '../notes/NoteService';
import { TIPS_TEXT } from './tipsText';
import { TIPS_TITLE, WELCOME_TITLE } from './titles';
import { WELCOME_TEXT } from './welcomeText';

export { TIPS_TITLE, WELCOME_TITLE };

const TIPS = { title: TIPS_TITLE, content: TIPS_TEXT, tags: ['Zezar', '技巧'] };
const WELCOME = { title: WELCOME_TITLE, content: WELCOME_TEXT, tags: ['欢迎', 'Zezar'] };

/** Gives a first start two notes to read and try things in. Tells whether it did: not where there ever were notes. */
export async function createWelcomeNotes(
  notes: Pick<NoteService, 'hadNotes' | 'createNote'>,
): Promise<boolean> {
  const answer = await notes.hadNotes();
  if (!answer.success || answer.data !== false) return false;

  // The welcome note stands above in the list, which compares whole seconds.
  const earlier = Date.now() - 1000;
  await notes.createNote({ ...TIPS, created_at: earlier });
  await notes.createNote(WELCOME);
  return true;
}

/** Whether the user has done nothing with it. */
export function isUntouchedWelcomeNote(note: NoteItem): boolean {
  const isMarked = Boolean(note.is_pinned || note.is_favorite);
  return [TIPS, WELCOME].some(
    ({ title, content, tags }) =>
      note.title === title && note.content === content && note.tags === tags.join(',') && !isMarked,
  );
}
