import { startProgram } from '../../tests/support/program';
import { compare } from './support/compare';
import { timeFromNotesView } from './support/timeInPage';
import { makeTodoFolder } from './support/todoFolder';

const TODOS = 10_000;

/** By the clock, since most of a request is spent in the core. */
compare(`Opening a month of the calendar with ${TODOS} todos over four years`, {
  unit: 'ms',
  rounds: 7,
  // The scripts below are constants that do not exist yet when `compare` is called. That works
  // because they are read only inside `measure`, after the module has run.
  prepare: async () => {
    const { page } = await startProgram({ userDataFolder: await makeTodoFolder(TODOS) });
    return {
      program: { name: 'month and day panel', measure: () => timeFromNotesView(page, OPEN_MONTH) },
      baseline: { name: 'one bare request', measure: () => timeFromNotesView(page, BARE_REQUEST) },
    };
  },
});

// What follows runs in the page.

const OPEN_MONTH = `(async () => {
  document.querySelector('[data-tour="calendar"]').click();
  while (!document.querySelector('.todo-chip') || !document.querySelector('[data-todo-id]')) {
    await new Promise(requestAnimationFrame);
  }
  await new Promise(requestAnimationFrame);
})()`;

const BARE_REQUEST = 'appBridge.todos.getAll({ includeCompleted: true })';
