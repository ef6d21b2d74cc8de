import type {
  WhiteboardAppState,
  WhiteboardElement,
  WhiteboardImages,
} from '../../../common/types/notes/whiteboard';
import { type CanvasAction, normalizeCanvasAction } from './canvasActions';

export const WHITEBOARD_AI_GENERATE_EVENT = 'zezar:whiteboard-ai-generate';

/** The running task of the assistant, which the user can stop. */
export interface CancellableTask {
  readonly throwIfCancelled: () => void;
  /** Throws like `throwIfCancelled`. After it the task can no longer be stopped. */
  readonly beginCommit: () => void;
}

/** What an editor drew. */
export interface GeneratedCanvas {
  readonly action: CanvasAction;
  readonly elements: readonly WhiteboardElement[];
  readonly appState: WhiteboardAppState;
  /** The pictures of the new content, not stored yet. */
  readonly fileMap: WhiteboardImages;
  readonly addedCount: number;
  readonly warnings?: readonly string[];
}

/** The detail of the event. */
export interface WhiteboardAiRequest {
  readonly noteId: string;
  readonly spec: unknown;
  readonly action: CanvasAction;
  readonly task?: CancellableTask;
  /** The editor that takes the request sets it before it waits for anything. */
  handled: boolean;
  readonly resolve: (canvas: GeneratedCanvas) => void;
  readonly reject: (error: unknown) => void;
}

declare global {
  interface WindowEventMap {
    [WHITEBOARD_AI_GENERATE_EVENT]: CustomEvent<WhiteboardAiRequest>;
  }
}

interface WhiteboardAiGeneration {
  readonly noteId: string | number;
  readonly spec?: unknown;
  readonly action?: unknown;
  readonly task?: CancellableTask;
}

/** Asks the editor that shows the whiteboard to draw. Null when none does: the caller then writes the note itself. */
export function requestWhiteboardAiGenerate({
  noteId,
  spec = null,
  action,
  task,
}: WhiteboardAiGeneration): Promise<GeneratedCanvas | null> {
  return new Promise((resolve, reject) => {
    if (typeof window === 'undefined') return resolve(null);
    const request: WhiteboardAiRequest = {
      noteId: String(noteId),
      spec,
      action: normalizeCanvasAction(action),
      task,
      handled: false,
      resolve,
      reject,
    };
    // Listeners run before this returns.
    window.dispatchEvent(new CustomEvent(WHITEBOARD_AI_GENERATE_EVENT, { detail: request }));
    if (!request.handled) resolve(null);
  });
}
