import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { findByGivenId, itemsOf, textOf } from '../../../utils/givenValues';
import type { Engine } from '../engine';
import { safeJsonParse } from '../utils/safeJsonParse';

type NoteIds = (args: ToolArguments, result: ToolArguments) => readonly unknown[];

const embeddingNote: NoteIds = (args) => (args.embed_in_note ? [args.source_note_id] : []);

/** Whiteboards are missing here: the page that draws one saves and shows it itself. */
const WRITTEN_NOTES = new Map<string, NoteIds>([
  ['create_note', (_args, result) => [result.id]],
  ['edit_note', (args) => [args.id]],
  [
    'edit_notes',
    (_args, { results }) => itemsOf(results).flatMap(({ id, success }) => (success ? [id] : [])),
  ],
  ['save_document', (_args, result) => [result.note_id]],
  ['create_todo', embeddingNote],
  ['create_todos', embeddingNote],
]);

/** Tools write past the services of notes and todos, which therefore tell no window about it. */
export function announceWrites(name: string, args: ToolArguments, answer: string, engine: Engine): void {
  const listIds = WRITTEN_NOTES.get(name);
  if (!listIds) return;
  const result = safeJsonParse(answer);
  if (!isRecord(result) || result.error || result.success === false || result.cancelled) return;

  announceNotes(name, listIds(args, result), engine);
  // An edit of a note may rename its linked todos.
  if (['create_todo', 'create_todos', 'edit_note'].includes(name)) engine.hooks.onTodosChanged?.();
}

function announceNotes(name: string, ids: readonly unknown[], { noteDAO, hooks, logger }: Engine): void {
  try {
    const distinct = new Set(ids.filter(Boolean).map(textOf));
    const notes = [...distinct].flatMap((id) => findByGivenId(noteDAO, id) ?? noteDAO.findBySyncId(id) ?? []);
    if (notes.length > 0) hooks.onNotesChanged?.(notes, name);
  } catch (error) {
    logger.warn('AIChatService', 'notify notes changed failed', { name, error: errorMessage(error) });
  }
}
