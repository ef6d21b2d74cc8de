import type { FlagInput, LocalDay, Pagination, StoredFlag, StoredTime } from '../stored';
import type { TagsInput } from './tag';

export const NOTE_TYPES = ['markdown', 'whiteboard'] as const;
export type NoteType = (typeof NOTE_TYPES)[number];

/** A note as it is stored. */
export interface NoteRecord {
  readonly id: number;
  /** Names the note on every device, in links and in the sync folder. */
  readonly sync_id: string;
  readonly title: string;
  /** Markdown, or the scene of a whiteboard as JSON text. */
  readonly content: string;
  /** Names joined by ",". */
  readonly tags: string;
  readonly category: string;
  readonly is_pinned: StoredFlag;
  readonly is_favorite: StoredFlag;
  /** 1 in the trash. */
  readonly is_deleted: StoredFlag;
  readonly note_type: NoteType;
  readonly created_at: StoredTime;
  readonly updated_at: StoredTime;
  readonly deleted_at: StoredTime | null;
  /** JSON text. Its `source` tells where a clipped or imported note came from. */
  readonly meta: string | null;
}

/** A note as pages hold it. */
export interface PageNote extends Omit<NoteRecord, 'tags'> {
  readonly tags: readonly string[];
}

export interface NewNote {
  readonly title?: string;
  readonly content?: string;
  readonly tags?: TagsInput;
  /** "default" when left out. */
  readonly category?: string;
  readonly note_type?: NoteType;
  /** The former name of `note_type`. */
  readonly type?: NoteType;
  /** For notes written elsewhere: any readable time, kept unless it lies in the future. */
  readonly created_at?: string | number | null;
  readonly updated_at?: string | number | null;
  readonly meta?: Readonly<Record<string, unknown>> | string | null;
}

/** What is left out stays as it is. */
export interface NoteChanges {
  readonly title?: string;
  readonly content?: string;
  readonly tags?: TagsInput;
  readonly category?: string;
  readonly note_type?: NoteType;
  /** Any readable time that doesn't lie in the future. */
  readonly created_at?: string | number;
  readonly is_pinned?: FlagInput;
  readonly is_favorite?: FlagInput;
  readonly is_deleted?: FlagInput;
  readonly meta?: Readonly<Record<string, unknown>> | string | null;
  /**
   * For an editor: the `textDigest` of each stored text, title and tags from which the changes went on, and of the forms that
   * the text may have taken since. What is none of them is kept as a version before it is replaced, and the answer has a
   * `message` for the user.
   */
  readonly base?: readonly string[];
  /**
   * Beside `base` or `program`, what the changed texts said then. Where others have changed one since, both changes are kept.
   * Of a program that names none, it is what the program last read or wrote.
   */
  readonly from?: Partial<Pick<NoteRecord, 'title' | 'content' | 'tags'>>;
  /** Who writes when it isn't the user. What stands there is kept as a version, unless the same program has written it. */
  readonly program?: NoteProgram;
}

/** A program beside the user: an MCP client, a plugin, a widget or the assistant. */
export interface NoteProgram {
  readonly name: string;
  /** It may change todos too: those of a note's tasks take the names that it gives these. */
  readonly renamesTodos?: boolean;
}

export const ASSISTANT: NoteProgram = { name: 'assistant' };

export interface NoteListOptions {
  /** From 1. */
  readonly page?: number;
  readonly limit?: number;
  readonly category?: string | null;
  /** Notes that carry at least one of them. */
  readonly tags?: readonly string[] | null;
  /** Stands in title or content. */
  readonly search?: string | null;
  readonly sortBy?: 'updated_at' | 'created_at' | 'title';
  readonly sortOrder?: 'ASC' | 'DESC';
  readonly includeDeleted?: boolean;
  readonly pinnedFirst?: boolean;
  /** For who lists all notes again and again: only so many records come along, and `listed` names all. */
  readonly records?: number;
}

export interface NoteList {
  readonly notes: readonly NoteRecord[];
  readonly pagination: Pagination;
  /** Answers `records`. A note has another revision after each write, whoever makes it. `getSome` has the records. */
  readonly listed?: readonly (readonly [id: number, revision: number])[];
}

export interface NoteSearchOptions {
  readonly limit?: number;
  readonly category?: string | null;
}

export interface NoteMatch extends NoteRecord {
  /** 3: the title matches; 2: the content; 1: the tags. */
  readonly relevance: 1 | 2 | 3;
}

export interface NoteStats {
  readonly total: number;
  readonly pinned: number;
  /** Notes in the trash; the other figures leave them out. */
  readonly deleted: number;
  readonly categories: number;
  readonly categoryStats: readonly { readonly category: string; readonly count: number }[];
}

/** How often notes changed on a day. Quiet days are absent. */
export type NoteActivityCounts = Readonly<Record<LocalDay, number>>;

/** The `sync_id`s of the notes that changed on a day. Quiet days are absent. */
export type NoteActivity = Readonly<Record<LocalDay, readonly string[]>>;

export interface BatchTagging {
  readonly noteIds: readonly number[];
  readonly tags: readonly string[];
  /** The tags take the place of the present ones instead of joining them. */
  readonly replaceMode?: boolean;
}

export interface BatchTaggingReport {
  readonly updatedCount: number;
  readonly totalCount: number;
  /** The first few messages. */
  readonly errors: readonly string[];
}

/** The copy of unsaved edits that survives a crash. */
export interface EditorDraft {
  /** One editor and one note. */
  readonly key: string;
  readonly noteId: string | number;
  /** A draft replaces only those with a lower revision. */
  readonly revision: number;
  readonly updates: EditorDraftUpdates;
}

export interface EditorDraftUpdates {
  readonly title?: string;
  /** A whiteboard's scene may come as a record. */
  readonly content?: string | object;
  readonly tags?: string;
  readonly note_type?: NoteType;
}
