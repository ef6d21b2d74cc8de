/**
 * Tells in English what has happened to the database and where copies or files left behind are
 * found. Placeholders such as {path} are filled in by name and must be spelled as in Chinese.
 * "replaced" and "overwritten" share a title, but only the former can name a kept file.
 */
export const database = {
  damaged: 'The database of your notes is damaged',
  damagedText:
    'Notes may be missing, or refuse to be saved. Quit Zezar and run npm run repair-db: it mends the database, or takes out what can still be read.',
  soundCopy: 'The latest sound copy is:\n{path}',
  noCopy: 'There is no sound copy. A backup file can be restored, too.',
  replaced: 'Another file has replaced the database of your notes',
  replacedText:
    'This happened while Zezar was running. You now see what the new file holds. What was here before is kept in:\n{path}',
  overwritten: 'Another file has replaced the database of your notes',
  overwrittenText: 'You now see what the new file holds. What was here before is only in copies and backups.',
  leftBehind: 'Some of the former edition was left behind',
  leftBehindText: 'Not copied: {count}. You find them here:\n{places}',
  read: 'OK',
};
