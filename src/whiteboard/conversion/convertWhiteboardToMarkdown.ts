import type {
  WhiteboardElement,
  WhiteboardFileMap,
  WhiteboardScene,
} from '../../../common/types/notes/whiteboard';
import { headingFontSize } from '../../utils/whiteboards/canvasText';
import { readScene } from '../scene/storedScene';
import { inReadingOrder } from './readingOrder';

/** A picture of the board: its data, or the name of its file among those of whiteboards. */
export interface BoardImage {
  readonly dataURL: string | null;
  readonly mimeType: string;
  readonly sourceFileName: string | null;
  readonly fileId: string;
}

/** By the file name in their placeholders. */
type WhiteboardImageMap = Record<string, BoardImage>;

interface BoardMarkdown {
  readonly markdown: string;
  readonly imageMap: Readonly<WhiteboardImageMap>;
}

/** Stands for the address of a picture until that is stored. */
export function imagePlaceholder(fileName: string): string {
  return `{{IMAGE_PLACEHOLDER:${fileName}}}`;
}

/** The texts, pictures and lines of a board in reading order. Throws for a scene that can't be read. */
export function convertWhiteboardToMarkdown(scene?: string | Partial<WhiteboardScene> | null): BoardMarkdown {
  try {
    const { elements = [], fileMap = {} } = typeof scene === 'string' ? readScene(scene) : (scene ?? {});
    const imageMap: WhiteboardImageMap = {};
    const blocks = inReadingOrder(elements.filter(({ isDeleted }) => !isDeleted)).map((element) => {
      if (element.type === 'text') return writeText(element);
      if (element.type === 'image') return writeImage(String(element.fileId), fileMap, imageMap);
      return element.type === 'line' ? '---' : '';
    });
    return {
      markdown: blocks
        .join('\n\n')
        .replace(/\n{3,}/g, '\n\n')
        .trim(),
      imageMap,
    };
  } catch (error) {
    console.error('[whiteboardToMarkdownConverter] 转换失败:', error);
    throw error;
  }
}

function writeText({ id, text: shown, originalText, fontSize }: WhiteboardElement): string {
  // What is shown also has the breaks that its box has forced on it.
  const written = originalText || shown || '';
  if (typeof written !== 'string') throw new Error(`画布元素 ${id} 的 text 无效`);
  const text = written.trim();
  const level = [1, 2, 3, 4].find((candidate) => Number(fontSize) >= headingFontSize(candidate));
  return level && text ? `${'#'.repeat(level)} ${text}` : text.replace(/^[•-] \s*/, '- ');
}

function writeImage(fileId: string, fileMap: WhiteboardFileMap, imageMap: WhiteboardImageMap): string {
  const file = fileMap[fileId];
  if (!file) return '';
  const mimeType = file.mimeType || 'image/png';
  const extension = mimeType.split(/[/+]/)[1] || 'png';

  // Ids that begin with the time share their first characters.
  const stem = `whiteboard_image_${fileId.slice(0, 8)}`;
  const isTaken = (name: string) => (imageMap[`${name}.${extension}`]?.fileId ?? fileId) !== fileId;
  let name = stem;
  for (let number = 2; isTaken(name); number += 1) name = `${stem}_${number}`;

  const fileName = `${name}.${extension}`;
  imageMap[fileName] = {
    dataURL: 'dataURL' in file ? file.dataURL : null,
    mimeType,
    sourceFileName: 'fileName' in file ? file.fileName : null,
    fileId,
  };
  return `![${name}](${imagePlaceholder(fileName)})`;
}
