import type { NoteType } from '../../../common/types/notes/note';
import type {
  WhiteboardAppState,
  WhiteboardElement,
  WhiteboardFileMap,
  WhiteboardScene,
} from '../../../common/types/notes/whiteboard';

const HEADER = { type: 'excalidraw', version: 2, source: 'Zezar-local' } as const;

/** The drawing component's own form keeps the pictures under `files`. */
interface ReadableScene extends Partial<WhiteboardScene> {
  readonly files?: WhiteboardFileMap;
}

export function isWhiteboardNote(note: { readonly note_type?: NoteType | null }): boolean {
  return note.note_type === 'whiteboard';
}

/** The scene in a note's content, an empty one without content. Throws for what is no scene. */
export function parseWhiteboardContent(content: string | null | undefined): WhiteboardScene {
  const scene: ReadableScene | null = content ? JSON.parse(content) : { elements: [] };
  if (!scene || !Array.isArray(scene.elements)) throw new Error('画布数据格式错误');
  return {
    ...HEADER,
    ...scene,
    elements: scene.elements,
    appState: normalizeWhiteboardAppState(scene.appState),
    fileMap: scene.fileMap ?? scene.files ?? {},
  };
}

interface SceneParts {
  readonly elements?: readonly WhiteboardElement[] | null;
  readonly appState?: WhiteboardAppState | null;
  readonly fileMap?: WhiteboardFileMap | null;
}

/** What a whiteboard note stores. Two equal scenes give the same text. */
export function serializeWhiteboardContent({ elements, appState, fileMap }: SceneParts): string {
  const scene: WhiteboardScene = {
    ...HEADER,
    elements: elements ?? [],
    appState: normalizeWhiteboardAppState(appState),
    fileMap: fileMap ?? {},
  };
  return JSON.stringify(scene);
}

/** The part of the view that belongs to the drawing: not the tool, the selection or an open dialog. */
export function normalizeWhiteboardAppState(appState?: WhiteboardAppState | null): WhiteboardAppState {
  const { gridModeEnabled, scrollX, scrollY, zoom, viewBackgroundColor, currentItemFontFamily, gridSize } =
    appState ?? {};
  return {
    gridModeEnabled: !!gridModeEnabled,
    ...(scrollX !== undefined && { scrollX }),
    ...(scrollY !== undefined && { scrollY }),
    ...(zoom !== undefined && { zoom }),
    viewBackgroundColor: viewBackgroundColor || '#ffffff',
    currentItemFontFamily: currentItemFontFamily || 1,
    gridSize: gridSize ?? null,
  };
}
