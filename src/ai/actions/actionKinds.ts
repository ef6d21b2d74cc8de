import type { WriteToolName } from '../../../common/chat/toolNames';
import type { ActionSnapshot } from '../../../common/types/ai/actionExecution';

const tools = (...names: readonly WriteToolName[]): ReadonlySet<string> => new Set(names);

export const WHITEBOARD_ACTIONS = tools('create_whiteboard', 'update_whiteboard');
export const WIDGET_ACTIONS = tools('create_widget', 'update_widget');
export const TODO_ACTIONS = tools('create_todo', 'create_todos');
const NOTE_EDIT_ACTIONS = tools('edit_note', 'edit_notes', 'update_whiteboard');
export const NOTE_RELOAD_ACTIONS = tools('create_note', 'edit_note', 'edit_notes', 'save_document');
/** Their cards lead to a note when they are done. */
export const NOTE_RESULT_ACTIONS = tools(
  'create_note',
  'edit_note',
  'create_whiteboard',
  'update_whiteboard',
  'save_document',
);

export function embedsTodos({ name, args }: ActionSnapshot): boolean {
  return TODO_ACTIONS.has(name) && Boolean(args?.embed_in_note);
}

/** It changes a stored note, which must first hold what was typed into it. */
export function needsSavedEditors(action: ActionSnapshot): boolean {
  return NOTE_EDIT_ACTIONS.has(action.name) || embedsTodos(action);
}
