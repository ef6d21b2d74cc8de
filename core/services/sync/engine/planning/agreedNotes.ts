import type { NoteItem, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { grewOutOf, partedFrom } from '../manifest/lineage';
import { noteEntry } from '../manifest/localManifest';
import { matchesNoteHash, UNKNOWN_TEXT } from '../manifest/manifest';
import type { Pass } from '../Pass';
import { sayOther } from './decideOperation';
import type { Entries } from './tasks';

/**
 * What both sides last had of a note. The database keeps it by itself, and so knows more than the cache where a pass broke off
 * after a download, where the cache is lost and where an older copy of the database was put back.
 */
export function findAgreedEntry(pass: Pass, id: string, entries: Entries): SyncManifestEntry | undefined {
  const { remoteEntry } = entries;
  const entry = findKnownEntry(pass, id, entries);
  // It was sent, and another device has published its own over it unseen.
  const isBuried = entry?.d === 0 && remoteEntry?.d === 0 && partedFrom(remoteEntry, entry);
  return isBuried ? { ...entry, h: UNKNOWN_TEXT } : entry;
}

function findKnownEntry(
  pass: Pass,
  id: string,
  { localEntry, remoteEntry, cachedEntry }: Entries,
): SyncManifestEntry | undefined {
  if (localEntry?.d !== 0 || !remoteEntry) return cachedEntry;
  if (localEntry.h === cachedEntry?.h && remoteEntry.t === cachedEntry.t) return cachedEntry;
  const agreed = pass.storage.getAgreedNote(id);
  // A restored backup has brought back what was deleted.
  if (agreed?.is_deleted && agreed.isKnown && remoteEntry.d) return cachedEntry ?? remoteEntry;
  if (!agreed || agreed.is_deleted || remoteEntry.d) return cachedEntry;
  const entry = { ...noteEntry(pass, { ...agreed, is_deleted: 0 }), c: cachedEntry?.c ?? localEntry.c };
  if (agreed.isKnown) {
    // On a server that was put back to a backup, the note may be older than that.
    const isNewer = !cachedEntry || (entry.t > cachedEntry.t && sayOther(entry, cachedEntry));
    if (isNewer && (entry.t <= remoteEntry.t || grewOutOf(remoteEntry, entry))) return entry;
  }
  const isEdited = entry.h !== localEntry.h;
  if (!cachedEntry && isEdited) {
    // As after a change to another server. Were the times to decide, one of the two texts would be in the history alone.
    const isCommon = entry.h === remoteEntry.h || grewOutOf(remoteEntry, entry);
    return isCommon ? entry : { ...entry, h: UNKNOWN_TEXT };
  }
  // Only its title or a flag may have changed here, and the text there, which can have followed a title and kept its time.
  if (!cachedEntry && entry.t <= remoteEntry.t) return entry;
  const isPublished = !isEdited && grewOutOf(remoteEntry, localEntry);
  return cachedEntry && isPublished ? { ...cachedEntry, h: localEntry.h } : cachedEntry;
}

/** The text that both sides have changed, where this device still has it. */
export function findAgreedText(
  { storage }: Pass,
  note: NoteItem,
  { cachedEntry, remoteEntry }: Entries,
): string | undefined {
  const agreed = storage.getAgreedNote(note.id) ?? note;
  const isCommon =
    [cachedEntry, remoteEntry].some((entry) => entry && matchesNoteHash(agreed.content, entry)) ||
    grewOutOf(remoteEntry, { h: storage.calculateNoteHash(agreed) });
  return isCommon ? agreed.content : undefined;
}
