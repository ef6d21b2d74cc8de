import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import type { Log } from './log';
import { FTS_TRIGGERS, type NotesFtsRebuild, rebuildNotesFts } from './rebuildNotesFts';
import { ensureTriggers } from './triggers';

export interface NotesFtsState {
  readonly exists: boolean;
  readonly columns: readonly string[];
  readonly triggers: readonly TriggerRow[];
  readonly tableSql: string;
  readonly usesExternalContent: boolean;
  readonly isValid: boolean;
  /** Why the state could not be read to the end. */
  readonly error?: string;
}

interface TriggerRow {
  readonly name: string;
  readonly sql: string;
}

export interface NotesFtsCheck {
  readonly rebuilt: boolean;
  /** What the check found. */
  readonly state: NotesFtsState;
  readonly result?: NotesFtsRebuild;
}

/** Whether an error comes from an older layout of the full-text table, which the next start replaces. */
export function isNotesFtsSchemaError(error: unknown): boolean {
  const message = errorMessage(error).toLowerCase();
  return message.includes('notes_fts') && (message.includes('title') || message.includes('column'));
}

export function getNotesFtsState(db: Database): NotesFtsState {
  const state = { exists: false, columns: [], triggers: [], tableSql: '', usesExternalContent: false };
  const found = db
    .prepare<[], string>("SELECT sql FROM sqlite_master WHERE type = 'table' AND name = 'notes_fts'")
    .pluck()
    .get();
  if (found === undefined) return { ...state, isValid: false };

  const tableSql = found.toLowerCase();
  const usesExternalContent = /\bcontent\s*=/.test(tableSql);
  const table = { ...state, exists: true, tableSql, usesExternalContent };
  try {
    const columns = readColumns(db);
    const triggers = readTriggers(db);
    const isValid = !usesExternalContent && hasBothTexts(columns) && areSound(triggers);
    return { ...table, columns, triggers, isValid };
  } catch (error) {
    return { ...table, isValid: false, error: errorMessage(error) };
  }
}

/** Replaces the full-text table when it is missing or of an older layout. */
export function ensureNotesFtsSchema(db: Database, reason: string, log: Log): NotesFtsCheck {
  const state = getNotesFtsState(db);
  if (state.isValid) {
    // Earlier editions indexed a note again at each update. The table is the same, so only the trigger is replaced.
    ensureTriggers(db, FTS_TRIGGERS);
    log('notes_fts 结构正常，跳过重建');
    return { rebuilt: false, state };
  }
  const finding = state.exists
    ? `invalid columns=${state.columns.join(',') || '(empty)'}, triggers=${state.triggers.length}`
    : 'missing notes_fts';
  return { rebuilt: true, state, result: rebuildNotesFts(db, `${reason}: ${finding}`, log) };
}

function readColumns(db: Database): string[] {
  return db.prepare<[], string>("SELECT name FROM pragma_table_info('notes_fts')").pluck().all();
}

function readTriggers(db: Database): TriggerRow[] {
  const names = Object.keys(FTS_TRIGGERS);
  return db
    .prepare<string[], TriggerRow>(
      `SELECT name, sql FROM sqlite_master WHERE type = 'trigger' AND name IN (${names.map(() => '?')})`,
    )
    .all(...names);
}

const hasBothTexts = (columns: readonly string[]) => columns.includes('title') && columns.includes('content');

/** Accepts the triggers of earlier editions too; the oldest ones changed rows in place, which spoils the index. */
function areSound(triggers: readonly TriggerRow[]): boolean {
  const sql = triggers
    .map((trigger) => trigger.sql)
    .join('\n')
    .toLowerCase();
  return (
    triggers.length === Object.keys(FTS_TRIGGERS).length &&
    sql.includes('insert into notes_fts(rowid, title, content)') &&
    !sql.includes('update notes_fts set')
  );
}
