/*
 * Turns the unchecked metadata of an index entry into values of fixed types, with a fallback where
 * a field is missing or unusable.
 */
import type { NoteType } from '../../../../../common/types/notes/note';
import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';
import type { NoteFiling } from '../../storage/SyncedNotes';

// The check of an index doesn't look into the metadata of its entries, so anything may stand there.

export function readFiling(meta: SyncManifestEntry['meta'], ownTitle = ''): NoteFiling {
  // An empty title is still a string and is kept, so ownTitle stands in only for a missing or
  // non-string one.
  return {
    title: typeof meta?.title === 'string' ? meta.title : ownTitle,
    tags: String(meta?.tags ?? ''),
    category: String(meta?.category ?? ''),
    is_pinned: meta?.is_pinned ? 1 : 0,
    is_favorite: meta?.is_favorite ? 1 : 0,
  };
}

export function readExtra(meta: SyncManifestEntry['meta']): string | undefined {
  return typeof meta?.extra === 'string' && meta.extra !== '' ? meta.extra : undefined;
}

export function readType(meta: SyncManifestEntry['meta'], remotePath: string): NoteType {
  return typeof meta?.note_type === 'string' && meta.note_type ? meta.note_type : typeOfFile(remotePath);
}

/**
 * 'a.wb' gives whiteboard, while 'a.md' or a path without an ending gives markdown.
 */
export function typeOfFile(remotePath: string): NoteType {
  return remotePath.endsWith('.wb') ? 'whiteboard' : 'markdown';
}
