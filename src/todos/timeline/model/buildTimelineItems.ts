import { parseTags } from '../../../../common/parseTags';
import type { PageNote } from '../../../../common/types/notes/note';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { whiteboardPreviewUrl } from '../../../utils/whiteboards/whiteboardPreviewUrl';
import { noteDisplayText } from './noteDisplayText';
import { extractMedia, timelinePreviewText } from './noteMedia';
import { NO_MEDIA, type NoteItem, type TimelineItem, type TodoItem } from './timelineItem';
import { timestampMs, todoTimelineTime } from './timelineTimes';

/** The oldest first. Of one moment, notes come before todos. */
export function buildTimelineItems(
  notes: readonly PageNote[],
  todos: readonly TodoRecord[],
  subtasks: readonly TodoRecord[] = [],
): readonly TimelineItem[] {
  const noteItems = notes.filter((note) => !note.is_deleted).map(noteToTimelineItem);
  // Subtasks point to the sync_id of their parent, not to its id. Their texts keep the order in
  // which they came.
  const byParent = new Map<TodoRecord['parent_todo_id'], string[]>();
  for (const { parent_todo_id: parent, content } of subtasks) {
    byParent.set(parent, [...(byParent.get(parent) ?? []), content]);
  }
  const todoItems = todos.map((todo) => todoToTimelineItem(todo, byParent.get(todo.sync_id) ?? []));
  return [...noteItems, ...todoItems].sort((a, b) => a.time - b.time);
}

/** A note that changes gets a new record, so each text is read once. */
const itemsOfNotes = new WeakMap<PageNote, NoteItem>();

export function noteToTimelineItem(note: PageNote): NoteItem {
  const item = itemsOfNotes.get(note) ?? readNote(note);
  itemsOfNotes.set(note, item);
  return item;
}

function readNote(note: PageNote): NoteItem {
  const isWhiteboard = note.note_type === 'whiteboard';
  const media = extractMedia(isWhiteboard ? '' : note.content);
  // A time that comes out as 0 or NaN gives way to the moment of reading, which then stays with
  // the kept item.
  const time = timestampMs(note.updated_at || note.created_at) || Date.now();
  // The keys are the labels shown, in this order; empty lists give none.
  const badges = { 语音: media.audios, 图片: media.images, 附件: media.files };
  return {
    id: `note-${note.id}`,
    rawId: note.id,
    type: isWhiteboard ? 'whiteboard' : 'note',
    ...noteDisplayText(note, media),
    ...media,
    badges: Object.entries(badges).flatMap(([badge, list]) => (list.length > 0 ? [badge] : [])),
    whiteboardPreviewUrl: isWhiteboard ? whiteboardPreviewUrl(note, time) : '',
    time,
    tags: parseTags(note.tags),
    pinned: Boolean(note.is_pinned),
    raw: note,
  };
}

/**
 * Here fullBody keeps the markup of the description, and only body is stripped for the bubble.
 */
function todoToTimelineItem(todo: TodoRecord, subtasks: readonly string[]): TodoItem {
  const fullBody = todo.description ?? '';
  return {
    id: `todo-${todo.id}`,
    rawId: todo.id,
    type: 'todo',
    title: todo.content || '未命名待办',
    body: timelinePreviewText(fullBody),
    fullBody,
    ...NO_MEDIA,
    badges: [],
    time: todoTimelineTime(todo),
    tags: parseTags(todo.tags),
    dueDate: todo.due_date,
    done: Boolean(todo.is_completed),
    important: Boolean(todo.is_important),
    urgent: Boolean(todo.is_urgent),
    subtasks,
    raw: todo,
  };
}
