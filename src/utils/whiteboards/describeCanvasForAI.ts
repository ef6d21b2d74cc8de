/*
 * Sums up a whiteboard for a prompt: how many elements, of which types, how many pictures and what
 * words are on it. Stored content is parsed first, while a caller that has the elements passes
 * them directly. Deleted elements are left out before anything is counted. The limits on types,
 * labels and label length keep the summary bounded for large drawings.
 */
import { isRecord } from '../../../common/isRecord';
import type { WhiteboardElement, WhiteboardFileMap } from '../../../common/types/notes/whiteboard';
import { liveElements } from '../diagrams/elements/geometry';
import { truncateText } from '../text';
import { parseWhiteboardContent } from './whiteboardContent';

const MAX_LABELS = 18;
const MAX_TYPES = 6;
const MAX_LABEL = 80;
/**
 * All the words of one SVG picture make a single label, hence far more room than for a text
 * element.
 */
const MAX_SVG_TEXT = 4000;

/** Fails for content that is no scene. */
export function describeWhiteboardContentForAI(content: string | null | undefined): string {
  const { elements, fileMap } = parseWhiteboardContent(content);
  return describeCanvasForAI(elements, fileMap);
}

/** A drawing in a few lines of words, for prompts. */
export function describeCanvasForAI(
  elements: readonly WhiteboardElement[],
  fileMap: WhiteboardFileMap = {},
): string {
  const live = liveElements(elements);
  if (live.length === 0) return '当前画布为空。';

  // Without a live image element the number of stored files is given instead: no image and two
  // files read as two pictures.
  const pictures = live.filter(({ type }) => type === 'image').length || Object.keys(fileMap).length;
  const svgPictures = live.filter((element) => readCustomData(element).kind === 'svg-image').length;
  const labels = live.map(readLabel).filter((label) => label !== '');
  // A line that doesn't apply is an empty string here and is filtered out before joining.
  return [
    `元素总数：${live.length}`,
    `元素类型：${countTypes(live)}`,
    pictures > 0 ? `图片数量：${pictures}` : '',
    svgPictures > 0 ? `其中 SVG 整体元素：${svgPictures}（不能拆分编辑，只能整体调整或修改源码）` : '',
    `画布文字：${labels.slice(0, MAX_LABELS).join(' | ') || '无明显文本标签'}`,
  ]
    .filter((line) => line !== '')
    .join('\n');
}

/**
 * Sorting is stable, so types with equal counts stay in the order in which they first appear:
 * text, line, image, line gives `line:2，text:1，image:1`.
 */
function countTypes(elements: readonly WhiteboardElement[]): string {
  const counts = new Map<string, number>();
  for (const { type = 'unknown' } of elements) counts.set(type, (counts.get(type) ?? 0) + 1);
  return [...counts]
    .sort(([, one], [, other]) => other - one)
    .slice(0, MAX_TYPES)
    .map(([type, count]) => `${type}:${count}`)
    .join('，');
}

/**
 * An element's own text wins. Only when it is missing or comes out empty is the SVG source looked
 * at.
 */
function readLabel(element: WhiteboardElement): string {
  const text = typeof element.text === 'string' ? truncateText(element.text, MAX_LABEL) : '';
  if (text) return text;
  const { svgSource } = readCustomData(element);
  return typeof svgSource === 'string' ? truncateText(readSvgTexts(svgSource), MAX_SVG_TEXT) : '';
}

/**
 * Finds `text` elements at any depth, also inside groups. Source that is not well-formed doesn't
 * throw, as the parser then returns a document that describes the error.
 */
function readSvgTexts(source: string): string {
  const picture = new DOMParser().parseFromString(source, 'image/svg+xml');
  return [...picture.getElementsByTagName('text')]
    .map(({ textContent }) => textContent?.trim() ?? '')
    .filter((text) => text !== '')
    .join(' | ');
}

/**
 * Gives an empty object for anything that is no record, so callers can read fields without a
 * check.
 */
function readCustomData({ customData }: WhiteboardElement): Readonly<Record<string, unknown>> {
  return isRecord(customData) ? customData : {};
}
