/*
 * Describes what goes into a canvas tool call and what comes out, and reads the drawing from its
 * arguments. The call carries the page's functions for notes and an optional task, and the result
 * carries the saved canvas with the note that holds it. Missing or unreadable drawings end in an
 * error, not in a result.
 */
import type { NewNote, NoteChanges, NoteType } from '../../../../common/types/notes/note';
import type { WhiteboardFileMap } from '../../../../common/types/notes/whiteboard';
import type { CanvasSpec } from '../../diagrams/agentCanvas';
import { LEGACY_CANVAS_CARD_TEXT } from '../canvasActions';
import type { CancellableTask, GeneratedCanvas } from '../whiteboardAiRequests';

export const UNTITLED_CANVAS = '未命名画布';

export interface CanvasNote {
  readonly id: number;
  readonly title?: string | null;
  readonly content?: string | null;
  readonly note_type?: NoteType | null;
}

interface NoteAnswer {
  readonly success: boolean;
  readonly data?: CanvasNote;
  readonly error?: string;
}

/** A confirmed call of a whiteboard tool, and what the page lends it. */
export interface CanvasToolCall {
  readonly args?: Readonly<Record<string, unknown>> | null;
  readonly currentNote?: CanvasNote | null;
  readonly notes?: readonly CanvasNote[];
  readonly actionContext?: unknown;
  readonly createNote?: (note: NewNote & { readonly selectAfterCreate?: boolean }) => Promise<NoteAnswer>;
  /**
   * Optional in the type, but `applyCanvasToNote` throws without it before anything is generated.
   */
  readonly updateNote?: (id: number, changes: NoteChanges) => Promise<NoteAnswer>;
  readonly deleteNote?: (id: number) => unknown;
  readonly loadNotes?: () => unknown;
  /**
   * Asked for a stop once the elements are generated, and told of the commit just before the note
   * is written.
   */
  readonly task?: CancellableTask;
}

/** A generated canvas once its note holds it. */
export interface SavedCanvas extends Omit<GeneratedCanvas, 'fileMap'> {
  /**
   * Refers to stored files, where the generated canvas still has the pictures themselves.
   */
  readonly fileMap: WhiteboardFileMap;
}

export interface CanvasToolResult {
  /**
   * There is no failed form of this type.
   */
  readonly success: true;
  readonly noteId: number;
  readonly title: string;
  readonly addedCount: number;
  readonly message: string;
  readonly result: SavedCanvas;
}

/** Loads the engine. */
export async function requireCanvasSpec(args: CanvasToolCall['args']): Promise<CanvasSpec> {
  // Imported at the call, since a normal import would load the module together with this one. The
  // import of `CanvasSpec` above is only a type and loads nothing.
  const { readCanvasSpec } = await import('../../diagrams/agentCanvas');
  const spec = readCanvasSpec(args);
  if (!spec) throw new Error(LEGACY_CANVAS_CARD_TEXT);
  return spec;
}
