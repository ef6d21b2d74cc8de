import { about } from './zh-CN/about';
import { ai } from './zh-CN/ai';
import { cloudSync } from './zh-CN/cloudSync';
import { common } from './zh-CN/common';
import { database } from './zh-CN/database';
import { dialog } from './zh-CN/dialog';
import { filters } from './zh-CN/filters';
import { googleCalendar } from './zh-CN/googleCalendar';
import { mem0 } from './zh-CN/mem0';
import { notes } from './zh-CN/notes';
import { plugins } from './zh-CN/plugins';
import { profile } from './zh-CN/profile';
import { proxy } from './zh-CN/proxy';
import { quadrant } from './zh-CN/quadrant';
import { restore } from './zh-CN/restore';
import { settings } from './zh-CN/settings';
import { sidebar } from './zh-CN/sidebar';
import { stt } from './zh-CN/stt';
import { todo } from './zh-CN/todo';
import { todos } from './zh-CN/todos';
import { toolbar } from './zh-CN/toolbar';
import { windows } from './zh-CN/windows';

/** All texts in Chinese. Some screens read theirs from here, whatever the language. */
export const messagesZhCN = {
  todo,
  toolbar,
  common,
  settings,
  sidebar,
  notes,
  todos,
  filters,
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
