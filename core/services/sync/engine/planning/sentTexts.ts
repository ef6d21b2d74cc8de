import type { NoteItem, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import type { NoteSnapshot } from '../../../../dao/notes/versions';
import { downloadTextIfThere } from '../../RemoteClient';
import { findLostPieces, lacksPieces } from '../../textPieces';
import { hasBuriedSince, markAsBurying } from '../manifest/buriedTexts';
import { hasLostItsMeta, matchesNoteHash } from '../manifest/manifest';
import type { Pass } from '../Pass';
import { getRemotePath, notePath } from '../remoteFolder';
import type { Entries } from './tasks';

// What has become of the texts that this device has sent: two devices may write the same file at the same moment, and
// many servers refuse neither.

/** A text that the index names needs no memory any more: whoever changes it from now on has seen it. */
export function confirmSent(pass: Pass, id: string, entry: SyncManifestEntry | undefined): void {
  if (entry)
    pass.sent.forgetTexts(getRemotePath(pass, id, entry.ext), (text) => matchesNoteHash(text, entry));
}

/**
 * Whether the server's file is one of this device that no index describes. The text that the index names is gone then,
 * and no device can download the note or write it until this one has finished, even if the user took the edit back.
 */
export async function hasUnfinishedUpload(
  pass: Pass,
  note: NoteItem,
  { remoteEntry }: Entries,
): Promise<boolean> {
  const path = notePath(pass, note);
  if (!pass.sent.has(path) || remoteEntry?.d !== 0) return false;
  if (path !== getRemotePath(pass, note.id, remoteEntry.ext)) return false;
  const text = await downloadTextIfThere(pass.client, path);
  // Some servers delete a file whose upload breaks off.
  return text === null || (pass.sent.isOwn(path, text) && !matchesNoteHash(text, remoteEntry));
}

/**
 * For an upload that has buried what another device published. That device keeps its text as a version: an older one does
 * so when the text gives way to an earlier one.
 */
export function giveWay({ localEntry, remoteEntry, cachedEntry }: Entries): SyncManifestEntry | undefined {
  const isBurying = remoteEntry && remoteEntry.h !== cachedEntry?.h && !hasLostItsMeta(remoteEntry);
  return localEntry && isBurying
    ? { ...localEntry, t: markAsBurying(Math.min(localEntry.t, remoteEntry.t - 1000)) }
    : localEntry;
}

/**
 * For a text that takes back what has come from another device, as when the user has ignored it. What had to stay here as a
 * version stays as one there, too: this entry says that its text grew out of the other, which otherwise needs none.
 */
export function markReplacing(
  { storage, deviceId: dev }: Pass,
  note: NoteItem,
  entry: SyncManifestEntry | undefined,
): SyncManifestEntry | undefined {
  const agreed = storage.getAgreedNote(note.id);
  if (!entry || !agreed) return entry;
  if (!lacksPieces(note, agreed) && note.title === agreed.title && note.tags === agreed.tags) return entry;
  // A note can have hundreds of long versions. What was written last is what most of them lack.
  const lost = findLostPieces(note, agreed).reverse();
  const holds = (text: NoteSnapshot) =>
    (text.content === agreed.content || lost.every((piece) => text.content.includes(piece))) &&
    (['title', 'tags'] as const).every((name) => [note[name], text[name]].includes(agreed[name]));
  const isReplacing = storage.getNoteVersions(note.id).some(holds);
  return isReplacing ? { ...entry, dev, t: markAsBurying(entry.t) } : entry;
}

/** The device whose text was buried may not have looked yet when a third one replaces the text that did it. */
export function passOnMark(
  entry: SyncManifestEntry | undefined,
  { remoteEntry, cachedEntry }: Entries,
): SyncManifestEntry | undefined {
  return entry && hasBuriedSince(remoteEntry, cachedEntry) ? { ...entry, t: markAsBurying(entry.t) } : entry;
}
