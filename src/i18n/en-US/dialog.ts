import type { dialog as chinese } from '../zh-CN/dialog';

export const dialog: typeof chinese = {
  importData: 'Import Data',
  importing: 'Importing...',
  done: 'Done',
  cancel: 'Cancel',
};
