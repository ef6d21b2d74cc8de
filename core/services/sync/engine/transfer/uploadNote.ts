import type { NoteItem, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { downloadTextIfThere } from '../../RemoteClient';
import { isFingerprint } from '../../utils/hash';
import { DeadLinkError } from '../assets/files';
import { uploadPreview } from '../assets/previews';
import { downloadVersionAssets, exchangeNoteAssets, listNamedFiles } from '../assets/textAssets';
import { readExtra, readFiling, typeOfFile } from '../manifest/entryMeta';
import { growOutOf, losesNames, withFormerNames } from '../manifest/lineage';
import { extensionOf, hasLostItsMeta, matchesNoteHash, TOMBSTONE_LIFE } from '../manifest/manifest';
import type { Pass } from '../Pass';
import type { Findings } from '../planning/computeSyncTasks';
import { giveWay, markReplacing } from '../planning/sentTexts';
import type { SyncTask } from '../planning/tasks';
import { getRemotePath } from '../remoteFolder';

/** Its files go first, so that no text is published with a reference that nobody can fetch. */
export async function uploadNote(
  pass: Pass,
  task: SyncTask,
  note: NoteItem,
  findings: Findings,
): Promise<void> {
  const { remotePath: path } = task;
  const found = await secureRemoteText(pass, task, note);
  await exchangeNoteAssets(pass, note).catch((error: unknown) => {
    // Nobody would mend that in the trash, and the deletion would never get through.
    if (!(note.is_deleted && error instanceof DeadLinkError)) throw error;
  });
  // Files can take minutes, and many servers would not refuse a text that another device has sent meanwhile.
  if (listNamedFiles(note).length > 0) await pass.client.prepareWrite(path, (text) => text === found);
  // A new title alone sends no text: where that breaks off, some servers keep half of it.
  if (found !== note.content) {
    pass.sent.record([{ path, text: note.content }]);
    await pass.client.uploadText(path, note.content);
  }
  pass.strays.forget(path);
  for (const text of task.keptTexts ?? []) await downloadVersionAssets(pass, text);
  if (note.note_type === 'whiteboard') {
    const { cachedManifest, remoteManifest } = findings;
    await uploadPreview(
      pass,
      note.id,
      cachedManifest?.previewHashes?.[note.id] ?? remoteManifest.previewHashes?.[note.id],
    );
  }
}

/**
 * Refuses to write over what another device is just sending, and keeps what this device has never seen as a version.
 * Answers the text that is to be replaced, if there is one.
 */
async function secureRemoteText(pass: Pass, task: SyncTask, note: NoteItem) {
  const { remotePath, remoteEntry, cachedEntry } = task;
  const replaced = new Map<string, string | null>();
  // Whoever wrote the text that the index names may be the only one who still has it. Some servers delete a file whose
  // upload breaks off.
  let isNamedTextGone = isNamed(pass, task);
  await pass.client.prepareWrite(remotePath, (text) => {
    replaced.set(remotePath, text);
    isNamedTextGone = !mayReplace(pass, task, note, text);
    const isOwn = text === note.content || pass.sent.isOwn(remotePath, text);
    return !isNamedTextGone || isOwn || pass.strays.isAbandoned(remotePath, text, remoteEntry);
  });
  const isNameUnknown = replacesNames(task);
  task.localEntry = markReplacing(pass, note, isNamedTextGone ? giveWay(task) : withOrigins(task));
  // After a conversion the text that gives way lies in the other file. A deletion may hide such a conversion, as its
  // entry tells only what the deleting device had.
  const otherExtension = note.note_type === 'whiteboard' ? '.md' : '.wb';
  const isUnseen =
    remoteEntry && extensionOf(remoteEntry) === otherExtension && remoteEntry.h !== cachedEntry?.h;
  if (isUnseen || remoteEntry?.d) {
    const otherPath = getRemotePath(pass, note.id, otherExtension);
    replaced.set(otherPath, await downloadTextIfThere(pass.client, otherPath));
  }
  for (const [path, text] of replaced) {
    if (text === null || (isKnown(pass, task, path, text) && !isNameUnknown)) continue;
    keepAsVersion(pass, note, path, text, remoteEntry);
    const kept = { title: note.title, content: text, note_type: typeOfFile(path) };
    task.keptTexts = [...(task.keptTexts ?? []), kept];
  }
  task.hasSecuredRemote = true;
  return replaced.get(remotePath);
}

/** A deletion may name a text that only its own device has. */
function withOrigins({ localEntry, remoteEntry }: SyncTask): SyncManifestEntry | undefined {
  if (!localEntry || !remoteEntry || remoteEntry.d) return localEntry;
  const { h, meta = {} } = localEntry;
  return {
    ...localEntry,
    ...growOutOf(h, remoteEntry, localEntry),
    meta: withFormerNames(meta, remoteEntry.meta),
  };
}

function mayReplace(pass: Pass, task: SyncTask, note: NoteItem, text: string): boolean {
  const { remoteEntry } = task;
  // The file of a deleted note outlasts its entry. For a younger note, somebody's index is still to come.
  if (!remoteEntry) return pass.now() - note.created_at > TOMBSTONE_LIFE;
  return !isNamed(pass, task) || !isFingerprint(remoteEntry.h) || matchesNoteHash(text, remoteEntry);
}

/** Otherwise the entry says nothing about the file: a deletion sends no text, and a conversion leaves the former file behind. */
function isNamed(pass: Pass, { fileId, remotePath, remoteEntry }: SyncTask): boolean {
  return remoteEntry?.d === 0 && getRemotePath(pass, fileId, remoteEntry.ext) === remotePath;
}

function isKnown(
  pass: Pass,
  { expectedLocal, cachedEntry, remoteEntry, joinedText }: SyncTask,
  path: string,
  text: string,
) {
  // A deletion names a text that may never have come here, and the device that has it may have restored it since.
  const isRestored = cachedEntry?.d === 1 && remoteEntry?.d === 0;
  const isBase = cachedEntry && !isRestored && matchesNoteHash(text, cachedEntry);
  if (text === expectedLocal?.content || text === joinedText || isBase) return true;
  // What another device has published is its own, even where it happens to be a beginning of what was sent from here.
  return pass.sent.isOwn(path, text) && !(remoteEntry && matchesNoteHash(text, remoteEntry));
}

/** A new title or new tags from another device, which may have changed only them. */
function replacesNames({ remoteEntry, localEntry, operation }: SyncTask): boolean {
  if (!remoteEntry?.meta || remoteEntry.d || operation === 'join' || hasLostItsMeta(remoteEntry))
    return false;
  return losesNames(remoteEntry.meta, localEntry?.meta);
}

function keepAsVersion(pass: Pass, note: NoteItem, path: string, content: string, entry?: SyncManifestEntry) {
  const filing = entry && !hasLostItsMeta(entry) ? readFiling(entry.meta) : note;
  const meta = readExtra(entry?.meta) ?? note.meta;
  pass.storage.keepNoteVersion(note.id, { ...filing, content, note_type: typeOfFile(path), meta });
}
