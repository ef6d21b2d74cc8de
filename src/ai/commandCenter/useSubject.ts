/*
 * Works out what a chat panel is about, without writing anything. The id of the note comes first,
 * from the override or from the page, and the rest follows from it: the note, its conversation, a
 * title and the scope of the prompts. Without a note id the active conversation is taken. The
 * scope needs both the conversation and the note.
 */
import { cutText } from '../../../common/cutText';
import type { PageNote } from '../../../common/types/notes/note';
import { findNoteChat } from '../../store/main/conversations';
import { useAllNotes } from '../../store/useAllNotes';
import { useStore } from '../../store/useStore';
import { findNoteById } from '../../utils/notes/noteLookup';
import { selectVisibleNoteId } from '../../utils/pageLocation';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';
import type { PromptScope } from '../prompts/useQuickPrompts';
import { isPlanning } from '../useChat';

/** A note window tells which note it shows. */
export interface NoteOverrides {
  readonly notesOverride?: readonly PageNote[];
  readonly selectedNoteIdOverride?: number | null;
}

export type Subject = ReturnType<typeof useSubject>;

/** What the panel talks about: the note on the screen, in that note's conversation, or else nothing special. */
export function useSubject(isOpen: boolean, { notesOverride, selectedNoteIdOverride }: NoteOverrides) {
  // Null counts as an override: a note window without a note must not fall back to the note on the
  // page.
  const isNoteWindow = selectedNoteIdOverride !== undefined;
  const noteId = useStore((state) => (isNoteWindow ? selectedNoteIdOverride : selectVisibleNoteId(state)));
  const listed = useStore(({ notes }) => findNoteById(notesOverride ?? notes, noteId));
  // A search may have left the note out of the list.
  const allNotes = useAllNotes(isOpen && noteId !== null && !listed);
  // May still be null although noteId is set; title and scope are then those of no note.
  const note = listed ?? findNoteById(allNotes, noteId);
  // A note without a chat gives null, not the active conversation, which may be about something
  // else.
  const conversationId = useStore((state) =>
    noteId === null ? state.aiActiveConvId : (findNoteChat(state, String(noteId))?.id ?? null),
  );
  const plans = useStore((state) =>
    isPlanning(state.aiConversations.find(({ id }) => id === conversationId)),
  );
  const defaultTitle = note ? `关于「${shortTitle(note, 18)}」` : '新对话';
  return { isNoteWindow, noteId, note, conversationId, defaultTitle, scope: scopeOf(plans, note) };
}

export function shortTitle({ title }: PageNote, length: number): string {
  return cutText(title || '未命名', length);
}

/**
 * Planning goes before the note, so a planning conversation about a whiteboard has the scope
 * 'planning', not 'canvas'.
 */
function scopeOf(plans: boolean, note: PageNote | null): PromptScope {
  if (plans) return 'planning';
  if (!note) return 'general';
  return isWhiteboardNote(note) ? 'canvas' : 'note';
}
