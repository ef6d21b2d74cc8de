import type { NoteType } from '../notes/note';
import type { StoredFlag } from '../stored';

/**
 * The index of the remote folder, `manifest.json`. Every device reads and writes it. Times are milliseconds since
 * the epoch, as in everything that is synchronised.
 */
export interface SyncManifest {
  readonly version: 3;
  readonly last_synced_at?: number | null;
  /** The device that wrote it. */
  readonly device_id?: string;
  /** By sync id for notes, and "global_todos" and "global_settings" for the two lists. */
  readonly files: Readonly<Record<string, SyncManifestEntry>>;
  /** The SHA-256 of the preview picture last uploaded, by the id of its whiteboard. */
  readonly previewHashes?: Readonly<Record<string, string>>;
}

/** One file of the remote folder. The names are short because there is an entry for every note. */
export interface SyncManifestEntry {
  readonly v: number;
  /** When it last changed. */
  readonly t: number;
  /** When it was created; notes only. */
  readonly c?: number;
  /** The fingerprint of the content. */
  readonly h: string;
  /** 1 marks a deletion, which other devices have yet to follow. */
  readonly d: StoredFlag;
  /** Old entries have none, which means ".md". */
  readonly ext?: string;
  /** The device that last changed the content. */
  readonly dev?: string;
  /** The beginnings of the fingerprints of what it grew out of, the latest first. Many devices write none. */
  readonly was?: readonly string[];
  /** Notes only. */
  readonly meta?: Partial<SyncNoteMeta>;
}

interface SyncNoteMeta {
  readonly title: string;
  /** Parted by commas. */
  readonly tags: string;
  readonly category: string;
  readonly is_pinned: StoredFlag;
  readonly is_favorite: StoredFlag;
  readonly note_type: NoteType;
  /** The note's own `meta`, as stored. */
  readonly extra?: string;
  /** Fingerprints of the titles and tags that these were chosen in place of, the latest first. Many devices write none. */
  readonly was?: readonly string[];
}

/** A note in the form in which devices exchange it. */
export interface NoteItem {
  /** The sync id. */
  readonly id: string;
  /** The row on this device; it never leaves it. */
  readonly db_id?: number;
  readonly title: string;
  readonly content: string;
  readonly note_type: NoteType;
  /** 0 when the time is unknown, as for `updated_at`. */
  readonly created_at: number;
  readonly updated_at: number;
  readonly tags: string;
  readonly category: string;
  readonly is_pinned: StoredFlag;
  readonly is_favorite: StoredFlag;
  readonly is_deleted: StoredFlag;
  readonly deleted_at: number | null;
  readonly meta: string | null;
}

/** A note that changed here and elsewhere. The synchronisation waits a few minutes for the user's choice. */
export interface SyncConflict {
  readonly conflictId: string;
  /** The note's sync id. */
  readonly fileId: string;
  readonly fileName: string;
  readonly fileType: 'note' | 'whiteboard';
  readonly localVersion: NoteItem;
  /** The text on the server; null when it could not be read. */
  readonly remoteVersion: string | null;
  readonly localTime: number;
  readonly remoteTime: number;
}

/** "cancel" leaves the choice to the time of the changes. */
export type ConflictAnswer = 'local' | 'remote' | 'cancel';
