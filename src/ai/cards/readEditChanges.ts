/*
 * Compares a note's stored text with what an edit would make of it. The note is fetched on each
 * call, then either the edits and the addition are applied to it, or a whole new text is compared
 * with it by lines.
 */
import { applyNoteEdits, PREVIEW_CONTEXT } from '../../../common/chat/applyNoteEdits';
import { compareLines } from '../../../common/chat/compareLines';
import { keepTaskLinks } from '../../../common/chat/keepTaskLinks';
import { cutText } from '../../../common/cutText';
import type { TextChange, ToolArguments } from '../../../common/types/ai/conversation';
import { getNoteByIdApi } from '../../api/notes';

/** Everything that an edit would do to its note as it is now. Throws when it no longer fits. */
export async function readEditChanges({
  id,
  content,
  edits,
  append,
}: ToolArguments): Promise<readonly TextChange[]> {
  const note = await getNoteByIdApi(Number(id));
  if (typeof content !== 'string') {
    return applyNoteEdits(note.content, { edits, append }, Number.POSITIVE_INFINITY).changes;
  }
  // Only the contexts are cut here; the rest of each change passes through as compareLines gave
  // it.
  return compareLines(note.content, keepTaskLinks(note.content, content).content).changes.map((change) => ({
    ...change,
    contextBefore: cutText(change.contextBefore, PREVIEW_CONTEXT),
    contextAfter: cutText(change.contextAfter, PREVIEW_CONTEXT),
  }));
}
