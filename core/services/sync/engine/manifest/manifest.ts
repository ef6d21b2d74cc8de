import { DAY_MS } from '../../../../../common/durations';
import { isRecord } from '../../../../../common/isRecord';
import type { SyncManifest, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import type { SyncCategory } from '../../../../../common/types/sync/syncService';
import { isIndexEntry } from '../../payloadValidation';
import { calculateHash, calculateMarkdownHash, calculateWhiteboardHash } from '../../utils/hash';

export const TODOS_ID = 'global_todos';
export const SETTINGS_ID = 'global_settings';

/** How long the index tells of a deletion. */
export const TOMBSTONE_LIFE = 30 * DAY_MS;

/** The time of a todo list without any times: old enough never to override another one. */
export const NO_TODO_TIME = 1_000_000_000_000;

const YEAR_2000 = 946_684_800_000;

export function isValidManifest(value: unknown, now = Date.now()): value is SyncManifest {
  if (!isRecord(value) || value.version !== 3 || !isRecord(value.files)) return false;
  const time = value.last_synced_at ?? 0;
  const isPlausible =
    time === 0 || (typeof time === 'number' && time >= YEAR_2000 && time <= now + 3650 * DAY_MS);
  return isPlausible && Object.values(value.files).every(isIndexEntry);
}

/** Ids come from outside, and "constructor" is one that every object answers to. */
export function entryOf(manifest: SyncManifest | null, id: string): SyncManifestEntry | undefined {
  return manifest && Object.hasOwn(manifest.files, id) ? manifest.files[id] : undefined;
}

export function categoryOf(id: string): SyncCategory {
  if (id === TODOS_ID) return 'todos';
  return id === SETTINGS_ID ? 'settings' : 'notes';
}

export function isNoteId(id: string): boolean {
  return categoryOf(id) === 'notes';
}

export function noteEntries({ files }: SyncManifest): [id: string, entry: SyncManifestEntry][] {
  return Object.entries(files).filter(([id]) => isNoteId(id));
}

export function extensionOf(entry: SyncManifestEntry | undefined): string {
  return entry?.ext || '.md';
}

/** In place of a fingerprint. None matches it. */
export const UNKNOWN_TEXT = 'unknown';

/** For a file that was found on the server after its index was lost. It is downloaded, as nobody has that fingerprint. */
export function placeholderEntry(ext: string): SyncManifestEntry {
  return { v: 1, t: 1, c: 1, h: UNKNOWN_TEXT, d: 0, ext, meta: {} };
}

/** A placeholder, or a note that was made from one and whose time lost its millisecond. Its blank title is nobody's choice. */
export function hasLostItsMeta({ t }: SyncManifestEntry): boolean {
  return t === 0 || t === 1;
}

/** The fingerprint of a Markdown note covers only its text; this shows the other changes. */
export function noteMetaSignature(entry: SyncManifestEntry | undefined): string {
  if (!entry?.meta) return '';
  const { title, tags, category, is_pinned, is_favorite, note_type } = entry.meta;
  return [title, tags, category, is_pinned ?? 0, is_favorite ?? 0, note_type].join('|');
}

/** With the date of creation, which users can change. Not every device keeps its milliseconds. */
export function filingSignature(entry: SyncManifestEntry | undefined): string {
  return `${noteMetaSignature(entry)}|${entry?.c ? Math.floor(entry.c / 1000) : ''}`;
}

/** Whether the text of a note's file is the one that an entry describes. */
export function matchesNoteHash(text: string, { h, ext, meta }: SyncManifestEntry): boolean {
  if (ext !== '.wb') return calculateMarkdownHash(text) === h;
  const title = meta?.title ?? '';
  return calculateWhiteboardHash(title, text) === h || formerPhoneHash(title, text) === h;
}

function formerPhoneHash(title: string, content: string): string {
  const toEscape = (letter: string) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`;
  return calculateHash(JSON.stringify({ content, title }).replace(/[<>&='\u2028\u2029]/g, toEscape));
}
