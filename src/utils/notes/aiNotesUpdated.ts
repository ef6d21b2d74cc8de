import { isRecord } from '../../../common/isRecord';

/** Open editors load their note again when the list in the event's detail names it. */
const EVENT = 'ai-notes-updated';

/** An AI tool call that was carried out. */
interface ExecutedToolCall {
  readonly name?: string;
  readonly args?: unknown;
}

/** Lets open editors know that the assistant has changed their notes. */
export function emitAiNotesUpdated(noteIds: unknown): void {
  if (typeof window === 'undefined' || !Array.isArray(noteIds)) return;
  const ids = new Set(noteIds.filter(isGiven).map(String));
  if (ids.size === 0) return;
  window.dispatchEvent(new CustomEvent(EVENT, { detail: { noteIds: [...ids] } }));
}

export function emitAiNotesUpdatedFor(toolCall: ExecutedToolCall | null | undefined): void {
  emitAiNotesUpdated(noteIdsTouchedByTool(toolCall));
}

/** The notes that a tool call changed. */
export function noteIdsTouchedByTool(toolCall: ExecutedToolCall | null | undefined): string[] {
  const args = isRecord(toolCall?.args) ? toolCall.args : {};
  return findTouched(toolCall?.name, args).filter(isGiven).map(String);
}

function findTouched(tool: string | undefined, args: Readonly<Record<string, unknown>>): unknown[] {
  switch (tool) {
    case 'create_todo':
    case 'create_todos':
      return args.embed_in_note ? [args.source_note_id] : [];
    case 'edit_note':
      return [args.id];
    case 'edit_notes':
      return Array.isArray(args.edits) ? args.edits.map((edit: unknown) => isRecord(edit) && edit.id) : [];
    default:
      return [];
  }
}

function isGiven(id: unknown): id is string | number {
  return typeof id === 'number' || (typeof id === 'string' && id !== '');
}
