/*
 * Turns an edit of one note into arguments fit for storing and, where the content changes, a
 * preview of it. The edit is resolved against the note as it stands now, and a fault found on the
 * way is thrown before anything is recorded in knownNotes. What comes back carries the hash of the
 * content that the trial ran on, so preview and hash describe the same state of the note.
 */
import { partTags } from '../../../../common/parseTags';
import type { NoteEditPreview, ToolArguments } from '../../../../common/types/ai/conversation';
import type { NoteDAO } from '../../../dao/NoteDAO';
import { findByGivenId, textOf } from '../../../utils/givenValues';
import { validateNoteContentUpdate } from '../prompt/noteSummary';
import { noSuchNote } from '../tools/handlers/notes/writing';
import { resolveNoteContentEdit } from '../tools/resolveNoteContentEdit';
import { HOW_TO_CLEAR } from '../tools/withoutBlanks';
import { withoutWrapping } from '../tools/withoutWrapping';
import type { KnownNotes } from './KnownNotes';
import { contentHash, previewRewrite } from './noteEdits';

const SHOWN_CHANGES = 8;
const FIELDS = ['title', 'tags', 'category'] as const;
const NOTHING = `没有要修改的内容：请给出 edits、append、content、title、tags 或 category；${HOW_TO_CLEAR}`;
const READ_AGAIN =
  '你读过这篇笔记之后，用户又修改了它，整篇改写会抹掉这些修改。请先重新读取这篇笔记，再基于最新内容改写；只改几处时可以用 edits。';

interface PreparedEdit {
  readonly args: ToolArguments;
  readonly preview?: NoteEditPreview;
}

/** Applies the edit on trial, for the card's before and after. Throws with a text for the model. */
export function prepareNoteEdit(
  given: ToolArguments,
  noteDAO: NoteDAO,
  knownNotes: KnownNotes | undefined,
): PreparedEdit {
  const note = findByGivenId(noteDAO, given.id);
  if (!note) throw new Error(noSuchNote(given.id));
  // Each field is added just when it was given: an undefined one means "leave alone" further down,
  // and a default here would turn it into a change.
  const args: ToolArguments = {
    ...given,
    ...(given.content !== undefined && { content: withoutWrapping(given.content, note.content) }),
    ...(given.append !== undefined && { append: withoutWrapping(given.append, note.content) }),
    ...(given.tags !== undefined && { tags: textOf(partTags(given.tags)) }),
  };

  // A _base_hash that came with the call is blanked for the trial and replaced below by that of
  // the stored content.
  const trial = resolveNoteContentEdit(note, { ...args, _base_hash: undefined });
  if ('error' in trial) throw new Error(trial.error);
  const fault = validateNoteContentUpdate(note, trial.content);
  if (fault) throw new Error(fault);

  const { content, changes = [], unlinked } = trial;
  if (content === undefined && FIELDS.every((name) => args[name] === undefined)) throw new Error(NOTHING);
  const isOutdated = knownNotes?.isOutdated(note) === true;
  // Content without a list of changes counts as a rewrite of the whole note. Listed changes still
  // pass on an outdated note, as does an edit of just title, tags or category.
  if (isOutdated && content !== undefined && changes.length === 0) throw new Error(READ_AGAIN);
  if (!isOutdated && content !== undefined) knownNotes?.propose({ id: note.id, content });

  // By the hash a rewrite notices that the user has gone on writing while its card waited.
  const prepared = { args: { ...args, _base_hash: contentHash(note.content) } };
  if (content === undefined || content === note.content) return prepared;
  const rewrite = changes.length > 0 ? null : previewRewrite(note.content, content);
  // Of 12 changes the card gets the first 8 and a total of 12. Content that goes from 500
  // characters to 420 gives lostChars 80, and content that grows gives 0.
  const listed = rewrite?.changes ?? changes;
  return {
    ...prepared,
    preview: {
      ...(rewrite ? { mode: 'rewrite', changedLines: rewrite.changedLines } : { mode: 'partial' }),
      changes: listed.slice(0, SHOWN_CHANGES),
      total: listed.length,
      lostChars: Math.max(0, note.content.length - content.length),
      ...(unlinked?.length && { unlinked }),
    },
  };
}
