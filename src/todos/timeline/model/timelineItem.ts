import type { PageNote } from '../../../../common/types/notes/note';
import type { DueDate, TodoRecord } from '../../../../common/types/todos/todo';

/** What is captured on the timeline carries it. It doesn't count as sorting a record. */
export const TIMELINE_TAG = '时间轴';

export interface FileLink {
  readonly label: string;
  readonly url: string;
}

/** A link to a note, a whiteboard, a todo, a list of todos or a widget. */
export interface ItemLink extends FileLink {
  readonly kind: string;
}

export interface Media {
  readonly images: readonly string[];
  readonly audios: readonly string[];
  readonly files: readonly FileLink[];
}

export interface DisplayText {
  readonly title: string;
  /** As much as a bubble shows. */
  readonly body: string;
  readonly fullBody: string;
}

interface ItemBase extends Media, DisplayText {
  /** Unique among notes and todos. */
  readonly id: string;
  readonly rawId: number;
  readonly badges: readonly string[];
  /** Milliseconds since the epoch. */
  readonly time: number;
  readonly tags: readonly string[];
}

export interface NoteItem extends ItemBase {
  readonly type: 'note' | 'whiteboard';
  readonly references: readonly ItemLink[];
  /** What embeds are called, for the search. */
  readonly mediaNames: readonly string[];
  /** "" for a text. */
  readonly whiteboardPreviewUrl: string;
  readonly pinned: boolean;
  readonly raw: PageNote;
}

export interface TodoItem extends ItemBase {
  readonly type: 'todo';
  readonly dueDate: DueDate | null;
  readonly done: boolean;
  readonly important: boolean;
  readonly urgent: boolean;
  /** What they say, for the search. */
  readonly subtasks: readonly string[];
  readonly raw: TodoRecord;
}

export type TimelineItem = NoteItem | TodoItem;

export const NO_MEDIA: Media = { images: [], audios: [], files: [] };

export function hasMedia({ images, audios, files }: Media): boolean {
  return images.length + audios.length + files.length > 0;
}

export function hasOwnTag({ tags }: TimelineItem): boolean {
  return tags.some((tag) => tag !== TIMELINE_TAG);
}
