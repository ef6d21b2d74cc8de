import type { ActionSnapshot } from '../types/ai/actionExecution';
import type { WriteToolName } from './toolNames';

const NOTE_EDITS: ReadonlySet<string> = new Set<WriteToolName>([
  'edit_note',
  'edit_notes',
  'update_whiteboard',
]);
const TODO_TOOLS: ReadonlySet<string> = new Set<WriteToolName>(['create_todo', 'create_todos']);

/** The todos also come into a note, as a list. */
export function embedsTodos({ name, args }: ActionSnapshot): boolean {
  return TODO_TOOLS.has(name) && Boolean(args?.embed_in_note);
}

/** It changes a stored note, which must first hold what was typed into it. */
export function changesStoredNote(action: ActionSnapshot): boolean {
  return NOTE_EDITS.has(action.name) || embedsTodos(action);
}
