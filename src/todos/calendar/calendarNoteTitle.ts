/*
 * Chooses the one-line name of a note, with a label of its own for drawings that nobody has named.
 */
import { inOneLine } from '../../../common/cutText';
import type { PageNote } from '../../../common/types/notes/note';
import { translate } from '../../i18n/translate';
import { hasMeaningfulTitle, noteDisplayTitle } from '../../utils/notes/noteTitles';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';

/** What the month and its dialogs call a note. */
export function calendarNoteTitle(note: PageNote): string {
  // A whiteboard without content is treated like any other note, and so is one with a real title.
  const isUnnamedDrawing = isWhiteboardNote(note) && note.content && !hasMeaningfulTitle(note);
  return isUnnamedDrawing
    ? translate('notes.whiteboardNote')
    : inOneLine(noteDisplayTitle(note, translate('notes.untitled')));
}
