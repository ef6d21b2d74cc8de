import type { NoteEditPreview, ToolArguments } from '../../../../common/types/ai/conversation';
import type { NoteDAO } from '../../../dao/NoteDAO';
import { findByGivenId } from '../tools/arguments';
import { resolveNoteContentEdit } from '../tools/resolveNoteContentEdit';
import { contentHash, previewRewrite } from './noteEdits';

const SHOWN_CHANGES = 8;

interface PreparedEdit {
  readonly args: ToolArguments;
  readonly preview?: NoteEditPreview;
}

/** Applies the edit on trial, for the card's before and after. Throws with a text for the model. */
export function prepareNoteEdit(args: ToolArguments, noteDAO: NoteDAO): PreparedEdit {
  const note = findByGivenId(noteDAO, args.id);
  // By the time of the yes it may be back from the trash, or the id a new note's: a text that nobody has compared.
  if (!note) return { args: { ...args, _base_hash: contentHash('') } };

  const trial = resolveNoteContentEdit(note, { ...args, _base_hash: undefined });
  if ('error' in trial) throw new Error(trial.error);

  // By the hash a rewrite notices that the user has gone on writing while its card waited.
  const prepared = { args: { ...args, _base_hash: contentHash(note.content) } };
  const { content, changes = [] } = trial;
  if (changes.length > 0) {
    const shown = changes.slice(0, SHOWN_CHANGES);
    return { ...prepared, preview: { mode: 'partial', changes: shown, total: changes.length } };
  }
  if (content === undefined || content === note.content) return prepared;
  return { ...prepared, preview: { mode: 'rewrite', ...previewRewrite(note.content ?? '', content) } };
}
