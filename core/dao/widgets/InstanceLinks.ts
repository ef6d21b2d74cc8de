/*
 * Finds the notes that link to a widget instance, from an index in memory of the instance ids in
 * each note's text. Each question first brings the index up to date, then reads the titles from
 * the database, which also drops deleted notes.
 */
import type { Database } from 'better-sqlite3';
import type { InstanceSummary } from '../../../common/types/widgets/widgetSummary';
import { readVersion, type WriteVersion } from '../notes/followWrites';
import { prepareOnce } from '../prepareOnce';

const LINK = /app:\/\/widget\/([\w-]+)/g;

type LinkingNote = InstanceSummary['notes'][number];
type NoteText = { readonly id: number; readonly content: string | null };

/**
 * Which notes show which instance. Every frame asks this, and a search reads the texts of all notes; so one search
 * serves all instances, and after it only the notes that were written since are read.
 */
export class InstanceLinks {
  private readonly instancesByNote = new Map<number, ReadonlySet<string>>();
  private known?: WriteVersion;

  /** Live notes, latest change first. */
  findNotes(db: Database, instanceId: string): LinkingNote[] {
    this.catchUp(db);
    const ids = [...this.instancesByNote].filter(([, shown]) => shown.has(instanceId)).map(([id]) => id);
    return prepareOnce<LinkingNote>(
      db,
      `SELECT notes.id, sync_id AS syncId, title FROM json_each(?) AS linking
       CROSS JOIN notes ON notes.id = linking.value WHERE is_deleted = 0 ORDER BY updated_at DESC`,
    ).all(JSON.stringify(ids));
  }

  private catchUp(db: Database): void {
    // Taken before the notes are read, so that `known` doesn't claim writes that came later.
    const version = readVersion(db);
    const since = version.state === this.known?.state ? this.known.writes : undefined;
    const notes = since === undefined ? searchAll(db) : readWritten(db, since);
    // A full search returns only notes with a link, so those that lost theirs would otherwise
    // stay.
    if (since === undefined) this.instancesByNote.clear();
    for (const { id, content } of notes) {
      const shown = new Set(Array.from((content ?? '').matchAll(LINK), ([, instanceId = '']) => instanceId));
      if (shown.size > 0) this.instancesByNote.set(id, shown);
      else this.instancesByNote.delete(id);
    }
    this.known = version;
  }
}

/**
 * Only a rough choice: LIKE ignores case, and LINK then decides.
 */
function searchAll(db: Database): NoteText[] {
  return prepareOnce<NoteText>(
    db,
    "SELECT id, content FROM notes WHERE content LIKE '%app://widget/%'",
  ).all();
}

/**
 * Includes notes without links, so that catchUp can remove them. Reading a note twice does no
 * harm, as its entry is replaced.
 */
function readWritten(db: Database, since: number): NoteText[] {
  return prepareOnce<NoteText>(
    db,
    `SELECT notes.id, content FROM written_notes CROSS JOIN notes ON notes.id = written_notes.id
     WHERE written_notes.writes >= ?`,
  ).all(since);
}
