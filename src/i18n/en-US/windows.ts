export const windows = {
  databaseWait: 'Another program is using the database. Zezar goes on as soon as it is done',
  takeoverWait: 'Copying your notes and files from the former edition. This can take a few minutes',
  focus: {
    due: 'Due · {date}',
    noDue: 'No due date',
    backToProgram: 'Back to Zezar',
    pause: 'Pause',
    resume: 'Resume',
  },
  reminder: {
    due: 'Due · {date}',
    overdue: 'Overdue · {date}',
    noDue: 'No due date',
    more: '{count} more',
    untitled: 'Todo',
    dismiss: 'Dismiss this reminder',
    snooze: 'In 10 minutes',
    open: 'Open in Zezar',
    complete: 'Complete',
  },
};
