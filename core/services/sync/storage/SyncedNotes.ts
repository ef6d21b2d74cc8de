import { isDeepStrictEqual } from 'node:util';
import type { Database } from 'better-sqlite3';
import { fieldsOf } from '../../../../common/isRecord';
import type { NoteRecord } from '../../../../common/types/notes/note';
import type { NoteItem } from '../../../../common/types/sync/sync';
import type { NoteDAO } from '../../../dao/NoteDAO';
import type { SyncDAO } from '../../../dao/SyncDAO';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';
import { takeTurns } from '../../../utils/time/takeTurns';
import { calculateMarkdownHash, calculateWhiteboardHash } from '../utils/hash';
import { parseTimestamp, toSQLiteDateTime } from './times';

/** How a note is filed, apart from what it says. */
export type NoteFiling = Pick<NoteItem, 'title' | 'tags' | 'category' | 'is_pinned' | 'is_favorite'>;

/** All that the user can change of a note. */
export type NoteWords = NoteFiling & Pick<NoteItem, 'content' | 'note_type' | 'meta'>;

/** A note from another device. Without `meta` or a change time, the stored note keeps its own. */
export interface IncomingNote extends NoteFiling, Pick<NoteItem, 'id' | 'content' | 'note_type'> {
  readonly is_deleted?: NoteItem['is_deleted'];
  readonly created_at?: number | null;
  readonly updated_at?: number | null;
  readonly meta?: string | null;
}

/** A note as this device and the server last agreed on it, or as it was before its last changes where no pass has told. */
export interface AgreedItem extends NoteItem {
  readonly isKnown: boolean;
}

export type HashedFields = Pick<NoteItem, 'title' | 'content' | 'note_type'> & { readonly id?: string };

/** The notes in the form that devices exchange. One that was not written since is neither read nor hashed again. */
export class SyncedNotes {
  private readonly notesByRow = new Map<number, { readonly revision: number; readonly note: NoteItem }>();
  private readonly hashes = new Map<string, HashedFields & { readonly hash: string }>();
  private connection: Database | undefined;

  constructor(
    private readonly noteDAO: NoteDAO,
    private readonly syncDAO: SyncDAO,
  ) {
    this.followConnection();
  }

  /** In steps that let others in. A note that is written meanwhile is read once more by `getAll`. */
  async prepare(): Promise<void> {
    this.followConnection();
    const letOthersIn = takeTurns();
    for (const [row, revision] of this.syncDAO.listNoteRevisions()) {
      const note = this.notesByRow.get(row)?.revision === revision ? null : this.read(row, revision);
      if (!note) continue;
      this.calculateHash(note);
      await letOthersIn();
    }
  }

  getAll(includeDeleted: boolean): Map<string, NoteItem> {
    const notes = new Map<string, NoteItem>();
    // One transaction, so that no other process writes between a revision and its note.
    this.followConnection().transaction(() => {
      const revisions = this.syncDAO.listNoteRevisions();
      for (const [row, revision] of revisions) {
        const note = this.read(row, revision);
        if (note && (includeDeleted || !note.is_deleted)) notes.set(note.id, { ...note });
      }
      if (this.notesByRow.size > revisions.length) this.forgetAllBut(new Set(revisions.map(([row]) => row)));
    })();
    return notes;
  }

  /** A note of an early edition may go by the number of its row. */
  findRow(syncId: string): NoteRecord | null {
    const row = this.noteDAO.findBySyncIdIncludeDeleted(syncId);
    if (row || !/^\d+$/.test(syncId)) return row;
    // One that has a sync id is another note, whatever its row.
    const numbered = this.noteDAO.findByIdIncludeDeleted(syncId);
    return numbered?.sync_id ? null : numbered;
  }

  upsert(note: IncomingNote, skipChangeLog: boolean, expected?: NoteItem | null): void {
    const row = this.findRow(note.id);
    refuseChanged(row, expected);
    const { content, note_type, meta } = note;
    const columns = {
      ...pickFiling(note),
      content,
      note_type,
      created_at: toSQLiteDateTime(note.created_at),
      updated_at: toSQLiteDateTime(note.updated_at),
    };
    const { id } =
      row ?? this.noteDAO.create({ ...columns, sync_id: note.id, meta: meta || null }, { skipChangeLog });
    if (row)
      this.noteDAO.update(id, { ...columns, meta, is_deleted: note.is_deleted ?? 0 }, { skipChangeLog });
    this.syncDAO.writeAgreedNote(id, null);
  }

  findAgreed(syncId: string): AgreedItem | null {
    const row = this.findRow(syncId);
    if (!row) return null;
    const { note, is_known } = this.syncDAO.findAgreedNote(row.id) ?? {};
    return { ...normalizeNote({ ...row, ...fieldsOf(jsonOrNothing(note ?? '')) }), isKnown: is_known === 1 };
  }

  /** For a note that the server has now. Whoever typed on since has changed that one. */
  agreeOn(note: NoteItem): void {
    const row = this.findRow(note.id);
    if (!row) return;
    const { id, db_id, created_at, deleted_at, is_deleted, ...agreed } = note;
    const isPresent = isDeepStrictEqual(pickWords(normalizeNote(row)), pickWords(note));
    this.syncDAO.writeAgreedNote(row.id, isPresent ? null : agreed);
  }

  calculateHash({ id, title, content, note_type }: HashedFields): string {
    const known = id ? this.hashes.get(id) : undefined;
    if (known?.content === content && known.title === title && known.note_type === note_type)
      return known.hash;
    const hash =
      note_type === 'whiteboard' ? calculateWhiteboardHash(title, content) : calculateMarkdownHash(content);
    if (id) this.hashes.set(id, { title, content, note_type, hash });
    return hash;
  }

  invalidate(): void {
    this.notesByRow.clear();
    this.hashes.clear();
  }

  private read(row: number, revision: number): NoteItem | null {
    const known = this.notesByRow.get(row);
    if (known?.revision === revision) return known.note;
    const record = this.noteDAO.findByIdIncludeDeleted(row);
    const note = record && normalizeNote(record);
    if (note) this.notesByRow.set(row, { revision, note });
    return note;
  }

  private forgetAllBut(rows: ReadonlySet<number>): void {
    for (const [row, { note }] of this.notesByRow) {
      if (rows.has(row)) continue;
      this.notesByRow.delete(row);
      this.hashes.delete(note.id);
    }
  }

  /** A new connection may be one to another file, a restored backup for one, whose revisions mean something else. */
  private followConnection(): Database {
    const connection = this.syncDAO.getDB();
    if (connection !== this.connection) {
      this.syncDAO.ensureNoteRevisions();
      this.syncDAO.ensureAgreedNotes();
      this.invalidate();
      this.connection = connection;
    }
    return connection;
  }
}

/** What was decided on before the user went on writing must wait for the next pass. */
export function refuseChanged(row: NoteRecord | null, expected: NoteItem | null | undefined): void {
  if (expected === undefined || isDeepStrictEqual(row && normalizeNote(row), expected)) return;
  throw new Error('下载期间本地笔记已修改，保留本地内容并在下次同步重新合并');
}

/** Rows of other editions may hold null anywhere. */
export function normalizeNote(row: NoteRecord): NoteItem {
  return {
    id: row.sync_id || String(row.id),
    db_id: row.id,
    title: row.title ?? '',
    content: row.content ?? '',
    note_type: row.note_type || 'markdown',
    created_at: parseTimestamp(row.created_at),
    updated_at: parseTimestamp(row.updated_at),
    tags: row.tags ?? '',
    category: row.category ?? '',
    is_pinned: row.is_pinned ? 1 : 0,
    is_favorite: row.is_favorite ? 1 : 0,
    is_deleted: row.is_deleted ? 1 : 0,
    deleted_at: row.deleted_at ? parseTimestamp(row.deleted_at) : null,
    meta: row.meta ?? null,
  };
}

export function pickFiling({ title, tags, category, is_pinned, is_favorite }: NoteFiling): NoteFiling {
  return { title, tags, category, is_pinned, is_favorite };
}

export function pickWords({ content, note_type, meta, ...filing }: NoteWords): NoteWords {
  return { ...pickFiling(filing), content, note_type, meta };
}
