import { isNoteCard } from '../../../common/isNoteCard';
import type {
  WhiteboardElement,
  WhiteboardFileMap,
  WhiteboardScene,
} from '../../../common/types/notes/whiteboard';
import { readScene } from '../scene/storedScene';
import { encloseInLink, findHeadings, joinBlocks, readCardTitle, writeLink, writeText } from './boardTexts';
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

/** Of the heading that a frame's name becomes. */
const FRAME_LEVEL = 2;

/** Stands for the address of a picture until that is stored. */
export function imagePlaceholder(fileName: string): string {
  return `{{IMAGE_PLACEHOLDER:${fileName}}}`;
}

/** The texts, pictures and lines of a board in reading order. Throws for a scene that can't be read. */
export function convertWhiteboardToMarkdown(scene?: string | Partial<WhiteboardScene> | null): BoardMarkdown {
  try {
    const { elements = [], fileMap = {} } = typeof scene === 'string' ? readScene(scene) : (scene ?? {});
    const imageMap: WhiteboardImageMap = {};
    const live = inReadingOrder(elements.filter(({ isDeleted }) => !isDeleted));
    const shapes = new Map<unknown, WhiteboardElement>(live.map((element) => [element.id, element]));
    const holderOf = ({ containerId }: WhiteboardElement) => shapes.get(containerId);
    const texts = live.filter(({ type }) => type === 'text');
    const headings = findHeadings(texts.filter((text) => !isNoteCard(holderOf(text))));
    const labelled = new Set(texts.map(holderOf));
    const blocks = live.map((element) => {
      const { type, link } = element;
      if (type === 'image') return writeImage(element, fileMap, imageMap);
      if (type === 'line') return '---';
      if (type === 'frame' && element.name)
        return writeText({ ...element, text: String(element.name) }, FRAME_LEVEL, link);
      // The address of an embedded page, or of a shape without words.
      if (type !== 'text') return typeof link === 'string' && !labelled.has(element) ? link : '';
      const holder = holderOf(element);
      if (isNoteCard(holder)) return writeLink(readCardTitle(element), holder?.link);
      return writeText(element, headings.get(element), link || holder?.link);
    });
    return {
      markdown: joinBlocks(blocks),
      imageMap,
    };
  } catch (error) {
    console.error('[whiteboardToMarkdownConverter] 转换失败:', error);
    throw error;
  }
}

function writeImage(
  element: WhiteboardElement,
  fileMap: WhiteboardFileMap,
  imageMap: WhiteboardImageMap,
): string {
  const fileId = String(element.fileId);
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
  return encloseInLink(`![${name}](${imagePlaceholder(fileName)})`, element.link);
}
