import { isRecord } from '../../../common/isRecord';
import type {
  WhiteboardAppState,
  WhiteboardElement,
  WhiteboardFileMap,
  WhiteboardImages,
  WhiteboardScene,
} from '../../../common/types/notes/whiteboard';
import { liveElements } from '../../utils/diagrams/elements/geometry';
import { pickUsedFiles } from '../../utils/whiteboards/canvasImages';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import {
  normalizeWhiteboardAppState,
  parseWhiteboardContent,
  serializeWhiteboardContent,
} from '../../utils/whiteboards/whiteboardContent';
import { isStored } from './photos/storedPictures';

/** Throws for damaged content. A scene without a list of elements is an empty one. */
export function readScene(content: string): WhiteboardScene {
  try {
    return parseWhiteboardContent(content);
  } catch (error) {
    const scene: unknown = JSON.parse(content);
    if (!isRecord(scene) || Array.isArray(scene) || scene.elements) throw error;
    return parseWhiteboardContent(JSON.stringify({ ...scene, elements: [] }));
  }
}

/** Damaged content names no pictures. */
export function readFileMap(content: string): WhiteboardFileMap {
  try {
    return readScene(content).fileMap;
  } catch {
    return {};
  }
}

/** The pictures on the board that have no file yet. Only these have to travel with a save or a draft. */
export function findUnstoredFiles({ elements, files }: Drawing, stored: WhiteboardFileMap): WhiteboardImages {
  const used = Object.entries(pickUsedFiles(elements, files));
  return Object.fromEntries(used.filter(([id]) => !isStored(stored[id])));
}

/** The content of a note. Of the known pictures it names those that are on the board. */
export function writeScene({ elements, appState }: Drawing, known: WhiteboardFileMap): string {
  const live = liveElements(elements).filter((element) => !isUnreadPicture(element));
  return serializeWhiteboardContent({ elements: live, appState, fileMap: pickUsedFiles(live, known) });
}

/**
 * The component puts a picture on the board before it has read it, and names its file only then. Whoever leaves meanwhile
 * would keep an empty frame for good.
 */
export function isUnreadPicture({ type, fileId, customData, isDeleted }: WhiteboardElement): boolean {
  return type === 'image' && !fileId && !customData && !isDeleted;
}

/** Whether two contents differ at most in how one looks at them. */
export function isSameDrawing(one: string, other: string): boolean {
  if (one === other) return true;
  try {
    return toDrawing(one) === toDrawing(other);
  } catch {
    return false; // Damaged content is like no other.
  }
}

function toDrawing(content: string): string {
  const { elements, fileMap } = readScene(content);
  return JSON.stringify([elements, fileMap]);
}

/** The same content, seen from elsewhere. */
export function replaceView(content: string, appState: WhiteboardAppState): string {
  if (content === '') return serializeWhiteboardContent({ appState });
  return JSON.stringify({ ...JSON.parse(content), appState: normalizeWhiteboardAppState(appState) });
}
