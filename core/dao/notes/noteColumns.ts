import { randomUUID } from 'node:crypto';
import type { NoteRecord, NoteType } from '../../../common/types/notes/note';
import type { FlagInput, StoredTime } from '../../../common/types/stored';
import type { ChangeTimes } from '../changeTimes';

/** What notes are written from. Times and tags are in their stored form already. */
interface NoteColumns {
  readonly title?: string;
  readonly content?: string;
  readonly tags?: string;
  readonly category?: string;
  readonly note_type?: NoteType;
  readonly created_at?: StoredTime | null;
  readonly updated_at?: StoredTime | null;
  readonly is_pinned?: FlagInput;
  readonly is_favorite?: FlagInput;
  /** A text is stored as it is, null clears it, anything else becomes JSON. */
  readonly meta?: unknown;
}

export interface NewNoteColumns extends NoteColumns {
  /** Made up when it is missing or empty. */
  readonly sync_id?: string | null;
}

export interface NoteColumnChanges extends NoteColumns {
  /** Sets the time of the deletion too, whatever `deleted_at` says. */
  readonly is_deleted?: FlagInput;
  readonly deleted_at?: StoredTime | null;
}

type NewNoteRow = Omit<NoteRecord, 'id' | 'is_deleted' | 'deleted_at'>;

/** The row of a new note. Only an absent field takes its default: an empty text stays empty. */
export function newNoteRow(
  {
    title = '',
    content = '',
    tags = '',
    category = 'default',
    note_type = 'markdown',
    meta = null,
    ...given
  }: NewNoteColumns,
  now: StoredTime,
): NewNoteRow {
  return {
    sync_id: given.sync_id || randomUUID(),
    title,
    content,
    tags,
    category,
    note_type,
    is_pinned: given.is_pinned ? 1 : 0,
    is_favorite: given.is_favorite ? 1 : 0,
    meta: encodeMeta(meta),
    created_at: given.created_at ?? now,
    updated_at: given.updated_at ?? now,
  };
}

const PLAIN_COLUMNS = ['title', 'content', 'tags', 'category', 'note_type'] as const;
const FLAGS = ['is_pinned', 'is_favorite'] as const;

/**
 * What an update writes, by column. Empty when nothing would change but the time. Fields that can't change this way are
 * passed over, whatever a caller sends.
 */
export function changedColumns(
  changes: NoteColumnChanges,
  { now, stampsChange }: ChangeTimes,
): [string, unknown][] {
  const columns = Object.entries({
    ...Object.fromEntries(PLAIN_COLUMNS.map((name) => [name, changes[name]])),
    ...Object.fromEntries(FLAGS.map((name) => [name, toFlag(changes[name])])),
    created_at: changes.created_at ?? undefined,
    meta: changes.meta === undefined ? undefined : encodeMeta(changes.meta),
    is_deleted: toFlag(changes.is_deleted),
    deleted_at: deletionTime(changes, now),
  }).filter(([, value]) => value !== undefined);

  const changedAt = changes.updated_at ?? (stampsChange ? now : null);
  if (columns.length > 0 && changedAt !== null) columns.push(['updated_at', changedAt]);
  return columns;
}

function toFlag(value: FlagInput | undefined) {
  if (value === undefined) return undefined;
  return value ? 1 : 0;
}

function deletionTime({ is_deleted, deleted_at }: NoteColumnChanges, now: StoredTime) {
  if (is_deleted === undefined) return deleted_at;
  return is_deleted ? now : null;
}

function encodeMeta(meta: unknown): string | null {
  if (meta === null || typeof meta === 'string') return meta;
  try {
    const text: string | undefined = JSON.stringify(meta);
    if (text !== undefined) return text;
  } catch (cause) {
    throw new Error(UNREADABLE_META, { cause });
  }
  throw new Error(UNREADABLE_META);
}

const UNREADABLE_META = '笔记元数据无法序列化';
