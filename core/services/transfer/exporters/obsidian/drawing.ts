import { fieldsOf, isRecord } from '../../../../../common/isRecord';
import type { WhiteboardFileRef, WhiteboardImage } from '../../../../../common/types/notes/whiteboard';
import { jsonOrNothing } from '../../../../utils/jsonOrNothing';
import { ImageStorageService } from '../../../images/ImageStorageService';

type ChangeElement = (element: unknown) => unknown;

/** The text of a drawing file that holds its pictures itself. Nothing for an empty whiteboard. */
export async function toDrawingFile(content: string, change: ChangeElement): Promise<string | undefined> {
  return (await readDrawing(content, change))?.text;
}

/** With the number of pictures whose files are gone. */
export async function readDrawing(
  content: string,
  change: ChangeElement = (element) => element,
): Promise<{ readonly text: string; readonly missing: number } | undefined> {
  const scene = jsonOrNothing(content || '{}');
  if (scene === undefined) throw new Error('无效的画布数据');
  const { appState, fileMap, files } = fieldsOf(scene);
  const elements = listElements(scene);
  if (elements.length === 0) return undefined;

  const pictures = Object.entries(fieldsOf(fileMap ?? files)).filter(isPicture);
  const found =
    pictures.length > 0
      ? await new ImageStorageService().loadWhiteboardImages(Object.fromEntries(pictures))
      : {};
  const drawing = {
    type: 'excalidraw',
    version: 2,
    source: 'Zezar',
    elements: elements.map(change),
    appState: appState ?? {},
    files: found,
  };
  const missing = pictures.length - Object.keys(found).length;
  return { text: JSON.stringify(drawing, null, 2), missing };
}

/** An empty whiteboard gets no file. */
export function isDrawn(content: string): boolean {
  return listElements(jsonOrNothing(content)).length > 0;
}

function listElements(scene: unknown): readonly unknown[] {
  const { elements } = fieldsOf(scene);
  return Array.isArray(elements) ? elements : [];
}

function isPicture(entry: [string, unknown]): entry is [string, WhiteboardFileRef | WhiteboardImage] {
  const [, picture] = entry;
  return isRecord(picture) && (typeof picture.fileName === 'string' || typeof picture.dataURL === 'string');
}

/** The text of the note that stands for a whiteboard in the vault. */
export function toPointerNote(title: string, link: string): string {
  return (
    `# ${title}\n\n这是一个画布笔记，已导出为 Excalidraw 文件。\n\n画布文件: ${link}\n\n\n---\n\n` +
    '> **使用说明**: 可以在 [Excalidraw](https://excalidraw.com) 或 Obsidian 的 Excalidraw 插件中打开此文件。\n'
  );
}

/** The link of such a note. Nothing once somebody has written in it. */
export function findDrawingLink(text: string): string | undefined {
  const [, title = ''] = /^# (.*)$/m.exec(text) ?? [];
  const [, link = ''] = /^画布文件: (.+)$/m.exec(text) ?? [];
  return text === toPointerNote(title, link) ? link : undefined;
}
