import type {
  WhiteboardElement,
  WhiteboardFileMap,
  WhiteboardFileRef,
  WhiteboardImage,
  WhiteboardImages,
} from '../../../common/types/notes/whiteboard';
import { requireBridge } from '../../api/bridge';
import { liveElements } from '../diagrams/elements/geometry';

/** Stores pictures as files and answers their names. Fails unless all of them are stored. */
export async function saveCanvasImages(
  files: WhiteboardImages,
): Promise<Readonly<Record<string, WhiteboardFileRef>>> {
  const save = async ([id, file]: [string, WhiteboardImage]) => {
    const answer = await requireBridge().whiteboard.saveImages({ [id]: file });
    if (!answer.success) throw new Error(answer.error || '画布图片保存失败');
    const stored = answer.data?.[id];
    if (!stored) throw new Error('画布图片保存不完整，原内容未覆盖');
    return [id, stored] as const;
  };
  return Object.fromEntries(await oneByOne(files, save));
}

/** The pictures of a scene. What can't be read is left out, as the rest of the scene is worth showing. */
export async function loadCanvasImages(fileMap: WhiteboardFileMap): Promise<WhiteboardImages> {
  const load = async ([id, entry]: [string, WhiteboardFileMap[string]]) => {
    try {
      const answer = await requireBridge().whiteboard.loadImages({ [id]: entry });
      if (!answer.success) throw new Error(answer.error);
      return Object.entries(answer.data ?? {});
    } catch (error) {
      console.error('[WhiteboardEditor] 加载图片失败', error);
      return [];
    }
  };
  return Object.fromEntries((await oneByOne(fileMap, load)).flat());
}

/** Each in a message of its own: all photos of a large board would be more than one can hold. */
function oneByOne<Entry, Result>(
  entries: Readonly<Record<string, Entry>>,
  handle: (entry: [string, Entry]) => Promise<Result>,
): Promise<Result[]> {
  return Promise.all(Object.entries(entries).map(handle));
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
