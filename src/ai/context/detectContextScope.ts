/*
 * Decides which parts of the context go with a message, from the scene, the page and the wording
 * of the query. The caller builds the package with the returned switches and with the returned
 * note id in place of the requested one, so a note that isn't shown is not packed as the current
 * one.
 */
import type { TurnScene } from '../../../common/types/ai/aiSession';
import type { PageLocation } from '../../utils/pageLocation';

export interface ScopeQuery {
  readonly scene?: TurnScene;
  readonly selectedNoteId?: number | string | null;
  readonly location?: PageLocation | null;
  readonly query?: string;
}

export interface ContextScope {
  readonly selectedNoteId: string | null;
  readonly contextEnabled: Readonly<Record<'currentNote' | 'relatedNotes' | 'todos' | 'memories', boolean>>;
}

const NAMES_NOTES = /我的笔记|笔记[里中]|记录里|从笔记|查找笔记|搜索笔记|my notes/i;
const NAMES_TODOS =
  /我的(?:待办|任务|日程|日历)|待办里|日历里|安排[今明]天|今天的任务|未完成.{0,8}(?:待办|任务)|my (?:tasks|todos|calendar|schedule)/i;

/** Only what the user is looking at, or asks about, goes to the model. */
export function detectContextScope({
  scene = 'chat_panel',
  selectedNoteId,
  location,
  query = '',
}: ScopeQuery): ContextScope {
  const shown = scene === 'chat_panel' ? null : (location?.noteId ?? null);
  // The page holds its note id as a string, while the selected id may be a number, hence String().
  const hasNote = shown !== null && shown === String(selectedNoteId);
  return {
    selectedNoteId: hasNote ? shown : null,
    contextEnabled: {
      currentNote: hasNote,
      relatedNotes: hasNote || NAMES_NOTES.test(query),
      todos: location?.view === 'todo' || location?.view === 'calendar' || NAMES_TODOS.test(query),
      memories: true,
    },
  };
}
