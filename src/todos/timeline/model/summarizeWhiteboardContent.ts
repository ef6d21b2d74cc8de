import type { WhiteboardElement, WhiteboardScene } from '../../../../common/types/notes/whiteboard';
import { liveElements } from '../../../utils/diagrams/elements/geometry';
import { parseWhiteboardContent } from '../../../utils/whiteboards/whiteboardContent';
import { timelinePreviewText } from './noteMedia';
import type { DisplayText } from './timelineItem';

const NOTHING_TO_TELL = '画布内容';
const LABELLED_TYPES = ['text', 'freedraw', 'arrow', 'line'];

/** The body quotes the first words on the board, and the full body counts what is on it. */
export function summarizeWhiteboardContent(content: string): Omit<DisplayText, 'title'> {
  const scene = readScene(content);
  const elements = liveElements(scene.elements);
  const texts = elements.map((element) => timelinePreviewText(textOf(element))).filter(Boolean);
  const count = (test: (element: WhiteboardElement) => boolean) => elements.filter(test).length;
  const counts = [
    [elements.length, '个元素'],
    [count((element) => LABELLED_TYPES.includes(element.type) && textOf(element).trim() !== ''), '段文字'],
    [count(({ type }) => type === 'image') || Object.keys(scene.fileMap).length, '张图片'],
    [count(({ type }) => type !== 'text' && type !== 'image'), '个图形'],
  ] as const;
  const statistics = counts.flatMap(([number, what]) => (number > 0 ? [`${number} ${what}`] : [])).join('，');
  const fullBody = statistics || NOTHING_TO_TELL;
  return { body: texts.slice(0, 3).join(' / ') || fullBody, fullBody };
}

/** Nothing is drawn on such a board, so it has no preview to ask for. */
export function isBlankBoard({ fullBody }: DisplayText): boolean {
  return fullBody === NOTHING_TO_TELL;
}

function textOf({ text }: WhiteboardElement): string {
  return typeof text === 'string' ? text : '';
}

export function readScene(content: string): Pick<WhiteboardScene, 'elements' | 'fileMap'> {
  try {
    return parseWhiteboardContent(content);
  } catch {
    return { elements: [], fileMap: {} }; // The feed still shows the note; its editor tells what is wrong.
  }
}
