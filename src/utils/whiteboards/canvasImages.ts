import type {
  WhiteboardElement,
  WhiteboardFileMap,
  WhiteboardFileRef,
  WhiteboardImages,
} from '../../../common/types/notes/whiteboard';
import { requireBridge } from '../../api/bridge';
import { liveElements } from '../diagrams/elements/geometry';

/** Stores pictures as files and answers their names. Fails unless all of them are stored. */
export async function saveCanvasImages(
  files: WhiteboardImages,
): Promise<Readonly<Record<string, WhiteboardFileRef>>> {
  const ids = Object.keys(files);
  if (ids.length === 0) return {};
  const answer = await requireBridge().whiteboard.saveImages(files);
  if (!answer.success) throw new Error(answer.error || '画布图片保存失败');
  const stored = answer.data ?? {};
  if (ids.some((id) => !stored[id])) throw new Error('画布图片保存不完整，原内容未覆盖');
  return stored;
}

/** The pictures of a scene. What can't be read is left out, as the rest of the scene is worth showing. */
export async function loadCanvasImages(fileMap: WhiteboardFileMap): Promise<WhiteboardImages> {
  if (Object.keys(fileMap).length === 0) return {};
  try {
    const answer = await requireBridge().whiteboard.loadImages(fileMap);
    if (!answer.success) throw new Error(answer.error);
    return answer.data ?? {};
  } catch (error) {
    console.error('[WhiteboardEditor] 加载图片失败', error);
    return {};
  }
}

/** Of the entries by file id, those that a picture on the board shows. */
export function pickUsedFiles<Entry>(
  elements: readonly WhiteboardElement[],
  entries: Readonly<Record<string, Entry>>,
): Record<string, Entry> {
  const used = liveElements(elements).flatMap(({ type, fileId }) => {
    const entry = type === 'image' && typeof fileId === 'string' ? entries[fileId] : undefined;
    return entry ? [[fileId, entry] as const] : [];
  });
  return Object.fromEntries(used);
}
