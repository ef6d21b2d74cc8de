import { startOfText } from '../../../common/cutText';
import { isRecord } from '../../../common/isRecord';
import type { PageNote } from '../../../common/types/notes/note';
import { hasMeaningfulTitle } from '../../utils/notes/noteTitles';
import { isMediaOnlyPreview, stripMarkdownToPreviewText } from '../../utils/previews/previewText';
import { formatMonthDay, QUADRANT_LABELS } from './dragLabels';
import type { DraggedItem, DraggedTodo, DragItemType, DropTarget } from './dragReports';

/** So much of an untitled note stands in the place of its title. */
const TITLE_LENGTH = 9;
const NOTE_PREVIEW_LENGTH = 50;
const TODO_PREVIEW_LENGTH = 30;
const WHITEBOARD = '画布笔记';

export function dragCardTitle(item: DraggedItem): string {
  if (isTodoList(item)) return `多选待办 (${item.length}项)`;
  if (!isNote(item)) return item.content || item.title || '未命名待办';
  if (hasMeaningfulTitle(item)) return item.title;
  if (!item.content) return '';
  return item.note_type === 'whiteboard' ? WHITEBOARD : shorten(readTitleText(item), TITLE_LENGTH);
}

export function dragCardSubtitle(item: DraggedItem): string {
  if (isTodoList(item)) return '拖拽选中项...';
  if (!isNote(item)) return startOfText(stripMarkdownToPreviewText(item.description), TODO_PREVIEW_LENGTH);
  if (item.note_type === 'whiteboard') return describeWhiteboard(item.content);
  const text = readText(item);
  // What the title shows already isn't said twice.
  const isTitle = !hasMeaningfulTitle(item) && readTitleText(item) !== '';
  return shorten(
    isTitle ? text.slice(startOfText(text, TITLE_LENGTH).length).trim() : text,
    NOTE_PREVIEW_LENGTH,
  );
}

/** What a release would do here. */
export function dragDropHint(
  itemType: DragItemType,
  isNearBoundary: boolean,
  target: DropTarget | null,
): string {
  if (itemType === 'note') return isNearBoundary ? '释放创建独立窗口' : '拖动到屏幕边缘创建独立窗口';
  // In the order of what a release does: a day goes before the window's edge.
  if (target?.calendarDay) {
    const day = formatMonthDay(target.calendarDay);
    return day ? `释放移到 ${day}` : '释放以更改日期';
  }
  if (isNearBoundary) return '释放并开始专注';
  return target?.quadrant ? `释放设为${QUADRANT_LABELS[target.quadrant]}` : '拖到象限调整优先级';
}

export function isNote(item: DraggedItem): item is PageNote {
  return 'note_type' in item;
}

export function isTodoList(item: DraggedItem): item is readonly DraggedTodo[] {
  return Array.isArray(item);
}

/** "" for a note that is nothing but a picture or a recording. */
function readTitleText(note: PageNote): string {
  const text = readText(note);
  return isMediaOnlyPreview(text) ? '' : text;
}

function readText({ content }: PageNote): string {
  return stripMarkdownToPreviewText(content);
}

function describeWhiteboard(content: string): string {
  const count = countElements(content);
  return count > 0 ? `${WHITEBOARD} · ${count} 个元素` : WHITEBOARD;
}

function countElements(content: string): number {
  try {
    const scene: unknown = JSON.parse(content);
    const elements = isRecord(scene) && Array.isArray(scene.elements) ? scene.elements : [];
    return elements.filter((element) => isRecord(element) && !element.isDeleted).length;
  } catch {
    return 0; // A scene that can't be read is still a whiteboard.
  }
}

function shorten(text: string, length: number): string {
  return text.length > length ? `${startOfText(text, length)}...` : text;
}
