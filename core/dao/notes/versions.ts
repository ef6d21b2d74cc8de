import { createHash } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { formatTags, parseTags } from '../../../common/parseTags';
import { textDigest } from '../../../common/textDigest';
import type { NoteRecord } from '../../../common/types/notes/note';
import type {
  NoteHistoryPolicy,
  NoteVersion,
  NoteVersionSummary,
} from '../../../common/types/notes/noteHistory';
import { prepareOnce } from '../prepareOnce';
import type { SettingDAO } from '../SettingDAO';
import { findLiveNote, type NoteId } from './lookups';

/** What a version keeps of a note. */
export type NoteSnapshot = Omit<NoteVersion, 'id' | 'created_at'>;

export function pickSnapshot({
  title,
  content,
  tags,
  category,
  note_type,
  meta,
}: NoteSnapshot): NoteSnapshot {
  // Revisions are made from the JSON text, so this order must stay.
  return { title, content, tags, category, note_type, meta };
}

/** Names the present text of a note. */
export function getRevision(note: NoteRecord): string {
  return createHash('sha256')
    .update(JSON.stringify(pickSnapshot(note)))
    .digest('hex');
}

/** Newest first. The texts stay in the database; there may be hundreds of long ones. */
export function listVersions(db: Database, noteId: NoteId): NoteVersionSummary[] {
  return prepareOnce<NoteVersionSummary>(
    db,
    `SELECT id, created_at, snapshot ->> 'title' AS title, length(snapshot ->> 'content') AS length
     FROM note_versions WHERE note_id = ? ORDER BY id DESC`,
  ).all(noteId);
}

export function getVersion(db: Database, noteId: NoteId, versionId: number): NoteVersion {
  const row = prepareOnce<{ id: number; created_at: number; snapshot: string }>(
    db,
    'SELECT id, created_at, snapshot FROM note_versions WHERE id = ? AND note_id = ?',
  ).get(versionId, noteId);
  if (!row) throw new Error('历史版本不存在');
  const { snapshot, ...version } = row;
  return { ...version, ...JSON.parse(snapshot) };
}

/** Keeps the present text, whether or not the user has turned the history on. */
export function saveVersion(db: Database, note: NoteSnapshot & Pick<NoteRecord, 'id'>): void {
  prepareOnce(db, 'INSERT INTO note_versions (note_id, snapshot, created_at) VALUES (?, ?, ?)').run(
    note.id,
    JSON.stringify(pickSnapshot(note)),
    Date.now(),
  );
}

/** Keeps a text with its title and its tags unless they are the latest version already. */
export function keepVersion(db: Database, note: NoteSnapshot & Pick<NoteRecord, 'id'>): void {
  const latest = prepareOnce<Pick<NoteSnapshot, 'title' | 'content' | 'tags'>>(
    db,
    `SELECT snapshot ->> 'title' AS title, snapshot ->> 'content' AS content, snapshot ->> 'tags' AS tags
     FROM (SELECT snapshot FROM note_versions WHERE note_id = ? ORDER BY id DESC LIMIT 1)
     WHERE json_valid(snapshot)`,
  ).get(note.id);
  const isKept = latest?.content === note.content && latest.title === note.title && latest.tags === note.tags;
  if (!isKept) saveVersion(db, note);
}

/**
 * For a change that is about to replace what is stored. When its writer knew neither the stored text, title or tags, nor has
 * written the same, the note is kept as a version. Answers whether there is one.
 */
export function keepUnseen(
  db: Database,
  id: NoteId,
  next: Partial<Pick<NoteSnapshot, 'title' | 'content' | 'tags'>>,
  known: readonly string[],
): boolean {
  const note = findLiveNote(db, id);
  if (!note) return false;
  const replaces = (name: keyof typeof next, stored = note[name]) =>
    next[name] !== undefined &&
    next[name] !== stored &&
    Boolean(stored) &&
    !known.includes(textDigest(stored));
  const isUnseen =
    replaces('content') || replaces('title') || replaces('tags', formatTags(parseTags(note.tags)));
  if (isUnseen) keepVersion(db, note);
  return isUnseen;
}

/**
 * Whether the program has written the present text itself. Such a text needs no version: hundreds of rewrites would push the
 * user's own out of the history.
 */
export function isOwnText(db: Database, id: NoteId, program: string): boolean {
  const sql = 'SELECT 1 FROM note_writers WHERE note_id = ? AND program = ?';
  return prepareOnce(db, sql).get(id, program) !== undefined;
}

/** For before and after a change. While the program is writing, the history keeps no version by itself. */
export function setWriter(db: Database, id: NoteId, program: string, isWriting: boolean): void {
  prepareOnce(db, 'INSERT OR REPLACE INTO note_writers (note_id, program, is_writing) VALUES (?, ?, ?)').run(
    id,
    program,
    Number(isWriting),
  );
}

export function getHistoryPolicy(settings: SettingDAO): NoteHistoryPolicy {
  const { noteHistoryEnabled, noteHistoryIntervalSeconds, noteHistoryLimit } = settings.getMultiple([
    'noteHistoryEnabled',
    'noteHistoryIntervalSeconds',
    'noteHistoryLimit',
  ]);
  return {
    enabled: Boolean(noteHistoryEnabled?.value),
    intervalSeconds: Number(noteHistoryIntervalSeconds?.value ?? 60),
    limit: Number(noteHistoryLimit?.value ?? 50),
  };
}
