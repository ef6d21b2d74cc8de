/**
 * Gives the English labels for importing data in a dialog.
 */
export const dialog = {
  importData: 'Import Data',
  importing: 'Importing...',
  done: 'Done',
  cancel: 'Cancel',
};
