/** The editor also serves texts that are no notes, such as a todo's description. Their ids are words. */
export function isStoredNote(noteId: number | string | null | undefined): noteId is number | string {
  return Number(noteId) > 0;
}
