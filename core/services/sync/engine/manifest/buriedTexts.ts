import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';

// A device whose upload has written over a text that another one had just published can't tell anybody what it was: only
// the other still has it. Notes change at whole seconds, so the last millisecond of a second is free to say that the
// author of an entry has buried a text. It stays until a device that has seen it changes the note, however often the author
// does.

export function hasBuried(entry: SyncManifestEntry | undefined): boolean {
  return entry !== undefined && entry.t % 1000 === 999;
}

/** Whether a device that last saw `cached` learns something new. Two devices can bury texts of one another in turn. */
export function hasBuriedSince(remote: SyncManifestEntry | undefined, cached?: SyncManifestEntry): boolean {
  return hasBuried(remote) && !(hasBuried(cached) && cached?.dev === remote?.dev);
}

export function markAsBurying(time: number): number {
  return Math.floor(time / 1000) * 1000 + 999;
}
