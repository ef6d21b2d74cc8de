/*
 * Turns the stored text of a board into a drawing for a preview. The text is parsed into shapes,
 * view state and a file map, and the map is then resolved to pictures, either from data URLs
 * inside the scene or through the bridge. Failures are caught at two levels, so a board whose
 * pictures can't be fetched still shows its shapes.
 */
import type {
  WhiteboardFileMap,
  WhiteboardImage,
  WhiteboardImages,
} from '../../../common/types/notes/whiteboard';
import { requireBridge } from '../../api/bridge';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { readScene } from './storedScene';

/** Never fails: what can't be read is an empty drawing, or one without its pictures. */
export async function loadPreviewDrawing(content: string): Promise<Drawing> {
  try {
    const { elements, appState, fileMap } = readScene(content);
    return { elements, appState, files: await loadImages(fileMap) };
  } catch (error) {
    console.error('[WhiteboardPreview] 解析画布数据失败:', error);
    return { elements: [], appState: { viewBackgroundColor: '#ffffff' }, files: {} };
  }
}

async function loadImages(fileMap: WhiteboardFileMap): Promise<WhiteboardImages> {
  const carried = findCarriedImages(fileMap);
  // One carried picture is enough to skip the bridge, and so is an empty map, which gives an empty
  // record.
  if (carried.length > 0 || Object.keys(fileMap).length === 0) {
    return Object.fromEntries(carried.map((image) => [image.id, image]));
  }
  try {
    const answer = await requireBridge().whiteboard.loadImages(fileMap);
    // Thrown so that a refused answer ends in the same catch as a bridge that is absent or
    // rejects.
    if (!answer.success) throw new Error(answer.error);
    return answer.data ?? {};
  } catch (error) {
    console.error('[WhiteboardPreview] 加载图片失败:', error);
    return {};
  }
}

/** Older scenes hold their pictures themselves. */
function findCarriedImages(fileMap: WhiteboardFileMap): readonly WhiteboardImage[] {
  return Object.entries(fileMap).flatMap(([id, entry]) => {
    if (!('dataURL' in entry) || !entry.dataURL?.startsWith('data:')) return [];
    const { dataURL, mimeType, created } = entry;
    return [{ id, dataURL, mimeType: mimeType || 'image/png', created: created || Date.now() }];
  });
}
