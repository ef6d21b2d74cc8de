import { setImmediate as letOthersIn } from 'node:timers/promises';
import type { NoteItem, SyncManifest, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { takeTurns } from '../../../../utils/time/takeTurns';
import type { ListedTodo, SettingsData, TodoItem } from '../../records';
import { pickFiling } from '../../storage/SyncedNotes';
import { parseTimestamp } from '../../storage/times';
import { calculateSettingsHash, calculateTodosHash } from '../../utils/hash';
import { isOn, type Pass } from '../Pass';
import { noteExtension } from '../remoteFolder';
import { hasBuried, markAsBurying } from './buriedTexts';
import { growOutOf, withFormerNames } from './lineage';
import { entryOf, NO_TODO_TIME, SETTINGS_ID, TODOS_ID } from './manifest';

/** The data of this device at one moment. A category that is off is empty. */
export interface LocalSnapshot {
  readonly purgedNoteIds: ReadonlySet<string>;
  readonly localNotes: ReadonlyMap<string, NoteItem>;
  readonly localTodos: ReadonlyMap<string, TodoItem>;
  readonly localSettings: SettingsData;
  readonly localSettingsTimestamps: Readonly<Record<string, number>>;
}

/** Others have their turn between the long steps. */
export async function readSnapshot(pass: Pass, { withTrashedNotes = true } = {}): Promise<LocalSnapshot> {
  const { storage } = pass;
  if (isOn(pass, 'notes')) await storage.prepareNotes();
  // These two at one moment: a note that is in neither would be fetched again.
  const purgedNoteIds = isOn(pass, 'notes') ? storage.getPurgedNoteIds() : new Set<string>();
  const localNotes = isOn(pass, 'notes') ? storage.getAllNotes(withTrashedNotes) : new Map();
  await letOthersIn();
  const localTodos = isOn(pass, 'todos') ? storage.getAllTodos() : new Map();
  await letOthersIn();
  fingerprintTodos(localTodos);
  await letOthersIn();
  const settings = isOn(pass, 'settings') ? storage.getAllSettingsWithTimestamps() : null;
  return {
    purgedNoteIds,
    localNotes,
    localTodos,
    localSettings: settings?.values ?? {},
    localSettingsTimestamps: settings?.timestamps ?? {},
  };
}

/** The index that this device would write if there were no others. */
export async function generateManifest(
  pass: Pass,
  { localNotes, localTodos, localSettings }: LocalSnapshot,
  cached: SyncManifest | null,
  remote: SyncManifest | null,
): Promise<SyncManifest> {
  const notes: [id: string, entry: SyncManifestEntry][] = [];
  const takeTurn = takeTurns();
  for (const [id, note] of localNotes) {
    notes.push([id, noteEntry(pass, note, entryOf(cached, id))]);
    await takeTurn();
  }
  const settingsHash = calculateSettingsHash(localSettings);
  // Unchanged settings keep their time, or they would override newer ones of another device. Changed ones are later than
  // what they change, also when that was published by a clock that ran ahead.
  const knownSettings = [cached, remote].map((known) => entryOf(known, SETTINGS_ID));
  const sameSettings = knownSettings.find((entry) => entry?.h === settingsHash);
  const changedAt = Math.max(pass.now(), (knownSettings[0]?.t ?? 0) + 1);
  return {
    version: 3,
    last_synced_at: pass.now(),
    device_id: pass.deviceId,
    files: {
      ...Object.fromEntries(notes),
      [TODOS_ID]: todosEntry(localTodos),
      [SETTINGS_ID]: listEntry(sameSettings?.t ?? changedAt, settingsHash),
    },
  };
}

export function listEntry(t: number, h: string): SyncManifestEntry {
  return { v: 1, t, h, d: 0, ext: '.json' };
}

export function latestChange(todos: readonly ListedTodo[]): number {
  return todos.reduce((latest, todo) => Math.max(latest, parseTimestamp(todo.updated_at)), 0) || NO_TODO_TIME;
}

/** Thousands of todos take long to fingerprint, and the storage answers the same list until something is written. */
const todosEntries = new WeakMap<LocalSnapshot['localTodos'], SyncManifestEntry>();

function todosEntry(localTodos: LocalSnapshot['localTodos']): SyncManifestEntry {
  const todos = [...localTodos.values()];
  const entry = todosEntries.get(localTodos) ?? listEntry(latestChange(todos), calculateTodosHash(todos));
  todosEntries.set(localTodos, entry);
  return entry;
}

export function fingerprintTodos(localTodos: LocalSnapshot['localTodos']): string {
  return todosEntry(localTodos).h;
}

export function noteEntry(
  { storage, deviceId }: Pick<Pass, 'storage' | 'deviceId'>,
  note: NoteItem,
  cached?: SyncManifestEntry,
): SyncManifestEntry {
  const h = storage.calculateNoteHash(note);
  const isBurying = hasBuried(cached) && cached?.dev === deviceId;
  const meta = { ...pickFiling(note), note_type: note.note_type, ...(note.meta ? { extra: note.meta } : {}) };
  return {
    v: 1,
    t: isBurying ? markAsBurying(note.updated_at) : note.updated_at,
    c: note.created_at,
    h,
    d: note.is_deleted,
    ext: noteExtension(note),
    dev: (cached?.h === h && cached.dev) || deviceId,
    ...growOutOf(h, cached),
    meta: withFormerNames(meta, cached?.meta),
  };
}
