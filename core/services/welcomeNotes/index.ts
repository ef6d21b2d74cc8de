import type { NoteService } from '../notes/NoteService';
import { TIPS_TEXT } from './tipsText';
import { TIPS_TITLE, WELCOME_TITLE } from './titles';
import { WELCOME_TEXT } from './welcomeText';

export { TIPS_TITLE, WELCOME_TITLE };

/** Gives a first start two notes to read and try things in. Tells whether it did: not where there are notes already. */
export async function createWelcomeNotes(
  notes: Pick<NoteService, 'getNotes' | 'createNote'>,
): Promise<boolean> {
  const answer = await notes.getNotes({ limit: 1 });
  if (!answer.success || answer.data?.notes.length !== 0) return false;

  // The welcome note stands above in the list, which compares whole seconds.
  const earlier = Date.now() - 1000;
  await notes.createNote({
    title: TIPS_TITLE,
    content: TIPS_TEXT,
    tags: ['Zezar', '技巧'],
    created_at: earlier,
  });
  await notes.createNote({ title: WELCOME_TITLE, content: WELCOME_TEXT, tags: ['欢迎', 'Zezar'] });
  return true;
}
