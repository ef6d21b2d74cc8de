import type { NoteItem, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import type { ListedTodo, SettingsWithTimestamps } from '../../records';
import type { AssetText } from '../assets/references';

/** An entry as the server has it, as this device has it, and as both had it when they last agreed. */
export interface Entries {
  readonly remoteEntry?: SyncManifestEntry;
  readonly localEntry?: SyncManifestEntry;
  readonly cachedEntry?: SyncManifestEntry;
}

/** `same`: both sides have the same, or neither has it any more. What is to be left out gets no task. */
export type Operation =
  'upload' | 'download' | 'join' | 'delete-local' | 'upload-delete' | 'merge-todos' | 'same';

export interface Decision {
  readonly operation: Operation;
  /** It follows from a note that was deleted here for good. */
  readonly purged?: true;
  /** What is published for such a note. */
  readonly tombstone?: SyncManifestEntry;
  /** Whose text the user wants, who was asked. The server's then also replaces what was typed meanwhile. */
  readonly choice?: 'local' | 'remote';
}

/** What is to be done about one entry of the index. The fields that can change are set while it is carried out. */
export interface SyncTask extends Decision, Entries {
  readonly fileId: string;
  readonly remotePath: string;
  /** The note as it was scanned: what an upload sends. A download doesn't overwrite what has changed since. */
  expectedLocal: NoteItem | null;
  /**
   * No pass has found the text that a download replaces in the index since it was sent. Another device may have published
   * at the same moment, and replaced it without knowing it.
   */
  readonly isLocalTextUnseen?: true;
  /** What the commit publishes for an upload. */
  localEntry?: SyncManifestEntry;
  /** The server's text, once it has been joined with that of this device. */
  joinedText?: string;
  /** From here on an upload can no longer lose the server's text, even if it fails. */
  hasSecuredRemote?: true;
  /** Texts of the server that this upload replaces, and that are versions of the note now. */
  keptTexts?: readonly AssetText[];
  /** The index went back to an older entry while the file stayed: this one is published again. */
  repairedEntry?: SyncManifestEntry;
  /** The text has arrived, but some of its files are still owed. */
  assetError?: string;
  /** The lists that a merge has joined with that of this device. */
  todoOrigins?: readonly (Pick<SyncManifestEntry, 'h' | 'was'> | undefined)[];
  /** The outcome of a merge, which the server has now. */
  uploadedTodos?: readonly ListedTodo[];
  /** What an upload has sent. */
  uploadedSettings?: SettingsWithTimestamps;
}

/** The code of an error: an entry of the index has no file. */
export const MANIFEST_DANGLING_ENTRY = 'MANIFEST_DANGLING_ENTRY';

/** Others read them in the outcome of a pass, where `same` is called "skip". */
export function taskKey({ fileId, operation }: SyncTask): string {
  return `${fileId}:${operation === 'same' ? 'skip' : operation}`;
}
