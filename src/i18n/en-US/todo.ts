import type { todo as chinese } from '../zh-CN/todo';

/**
 * The annotation makes a missing or additional key a compile error. The order of the keys isn't
 * part of a type; messages.test.ts compares that.
 */
export const todo: typeof chinese = {
  dialog: {
    editTitle: 'Edit Todo',
    createTitle: 'Create Todo',
    cancel: 'Cancel',
    create: 'Create',
    save: 'Save',
    saving: 'Saving...',
    left: 'Unfinished todo',
    continueLeft: 'Continue',
    dropLeft: 'Discard',
  },
  fields: {
    contentLabel: 'Todo Content',
    contentPlaceholder: 'Enter todo item',
    descriptionLabel: 'Description',
    descriptionPlaceholder: 'Add more details (optional)',
    importantLabel: 'Important',
    urgentLabel: 'Urgent',
    tagsPlaceholder: 'Tags (comma separated)',
    repeatTitle: 'Repeat Settings',
    dateLabel: 'Due Date',
    timeLabel: 'Due Time',
  },
  validation: {
    contentRequired: 'Todo content cannot be empty',
    dateInvalid: 'Please select a valid due date',
    dateRequiredForRepeat: 'Please select a due date before setting repeat',
    timeWithoutDate: 'Please select a date before setting time',
    timeInvalid: 'Please select a valid due time',
  },
};
