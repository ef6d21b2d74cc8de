import { about } from './en-US/about';
import { ai } from './en-US/ai';
import { cloudSync } from './en-US/cloudSync';
import { common } from './en-US/common';
import { database } from './en-US/database';
import { dialog } from './en-US/dialog';
import { googleCalendar } from './en-US/googleCalendar';
import { mem0 } from './en-US/mem0';
import { notes } from './en-US/notes';
import { plugins } from './en-US/plugins';
import { profile } from './en-US/profile';
import { proxy } from './en-US/proxy';
import { quadrant } from './en-US/quadrant';
import { restore } from './en-US/restore';
import { settings } from './en-US/settings';
import { sidebar } from './en-US/sidebar';
import { stt } from './en-US/stt';
import { todo } from './en-US/todo';
import { todos } from './en-US/todos';
import { toolbar } from './en-US/toolbar';
import { windows } from './en-US/windows';

/** All texts in English. The search fields' own (`filters`) are always Chinese. */
export const messagesEnUS = {
  todo,
  toolbar,
  common,
  settings,
  sidebar,
  notes,
  todos,
  plugins,
  ai,
  mem0,
  cloudSync,
  googleCalendar,
  proxy,
  stt,
  about,
  database,
  dialog,
  restore,
  quadrant,
  profile,
  windows,
};
