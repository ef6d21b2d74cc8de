/*
 * Maps the names by which the model calls the note tools to their handlers. The keys are what a
 * call is matched against, so renaming one changes what the model has to say.
 */
import type { Tools } from '../../types';
import { getCurrentNote, readCurrentNote, searchInCurrentNote } from './currentNote';
import { readNote, searchNotes } from './reading';
import { readNoteImage } from './readNoteImage';
import { summarizeSection } from './summarizeSection';
import { createNote, editNote, editNotes } from './writing';

export const noteTools: Tools = {
  search_notes: searchNotes,
  read_note: readNote,
  get_current_note: getCurrentNote,
  read_current_note: readCurrentNote,
  read_note_image: readNoteImage,
  search_in_current_note: searchInCurrentNote,
  summarize_current_note_section: summarizeSection,
  create_note: createNote,
  edit_note: editNote,
  edit_notes: editNotes,
};
