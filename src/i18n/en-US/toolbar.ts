/*
 * Gives the English labels of the toolbar and the window buttons, in the shape of the Chinese
 * ones.
 */
import type { toolbar as chinese } from '../zh-CN/toolbar';

/**
 * The two sets of window buttons differ: only windowButtons has pin and unpin, and its maximize
 * also names the way back.
 */
export const toolbar: typeof chinese = {
  newNote: 'Jot',
  newTodo: 'New Todo',
  search: 'Search',
  filter: 'Filter',
  sort: 'Sort',
  view: 'View',
  settings: 'Settings',
  plugins: 'Plugins',
  calendar: 'Calendar',
  notes: 'Notes',
  todos: 'Todos',
  profile: 'Home',
  help: 'Help',
  about: 'About',
  minibar: 'Minibar',
  minibarMode: 'Minibar Mode',
  macButtons: {
    close: 'Close',
    minimize: 'Minimize',
    maximize: 'Maximize',
  },
  windowButtons: {
    close: 'Close',
    minimize: 'Minimize',
    maximize: 'Maximize/Restore',
    pin: 'Always on top',
    unpin: 'Stop keeping on top',
  },
};
