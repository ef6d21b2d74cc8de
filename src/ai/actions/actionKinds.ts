/*
 * Sorts the write tools into sets by name, by which the runner decides where a card is carried out
 * and what is read again afterwards. A tool may be in several sets.
 */
import type { WriteToolName } from '../../../common/chat/toolNames';

/**
 * Misspelt tool names fail to compile here, yet the finished set can be asked about any string.
 */
const tools = (...names: readonly WriteToolName[]): ReadonlySet<string> => new Set(names);

export const WHITEBOARD_ACTIONS = tools('create_whiteboard', 'update_whiteboard');
export const WIDGET_ACTIONS = tools('create_widget', 'update_widget');
export const TODO_ACTIONS = tools('create_todo', 'create_todos');
export const NOTE_RELOAD_ACTIONS = tools('create_note', 'edit_note', 'edit_notes', 'save_document');
/** Their cards lead to a note when they are done. */
export const NOTE_RESULT_ACTIONS = tools(
  'create_note',
  'edit_note',
  'create_whiteboard',
  'update_whiteboard',
  'save_document',
);
