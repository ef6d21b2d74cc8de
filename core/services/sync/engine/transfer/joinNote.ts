import { isDeepStrictEqual } from 'node:util';
import type { StoredFlag } from '../../../../../common/types/stored';
import type { NoteItem } from '../../../../../common/types/sync/sync';
import { findCommonText } from '../../commonText';
import { findLosers, joinNotes, type NoteSides, pickDatedWords, wholeSeconds } from '../../joinNotes';
import { downloadTextIfThere } from '../../RemoteClient';
import { readExtra, readFiling } from '../manifest/entryMeta';
import { havePartedNames, losesNames } from '../manifest/lineage';
import { noteEntry } from '../manifest/localManifest';
import { hasLostItsMeta, matchesNoteHash } from '../manifest/manifest';
import type { Pass } from '../Pass';
import { findAgreedText } from '../planning/agreedNotes';
import type { Findings } from '../planning/computeSyncTasks';
import { isLater } from '../planning/decideOperation';
import { passOnMark } from '../planning/sentTexts';
import type { SyncTask } from '../planning/tasks';
import { fetchNote, hasOtherWords, supersedes } from './downloadNote';
import { uploadNote } from './uploadNote';

/**
 * For a note that was changed here and elsewhere: each change stands on both sides. One that goes to the trash is joined too,
 * as either side may take it out again.
 */
export async function joinNote(pass: Pass, task: SyncTask, findings: Findings): Promise<void> {
  const { storage, events } = pass;
  const { fileId, operation, expectedLocal, remoteEntry, cachedEntry } = task;
  const text = await readNewText(pass, task);
  await pass.saveTyped(); // An editor with unsaved words would put its own text back.

  // Nothing waits from here to the end of the transaction, so what was typed meanwhile is joined as well. Only a deletion
  // was decided on by the times.
  const own = (operation === 'join' && storage.getNoteById(fileId, false)) || expectedLocal;
  if (!own || !remoteEntry) return;
  const base = findAgreedText(pass, own, task);
  const theirs = asNote(task, own, text ?? base ?? own.content);
  const isKept = operation === 'join' || wasFilled(own.is_deleted ? [own, theirs] : [theirs, own]);
  const is_deleted: StoredFlag = isKept && !(own.is_deleted && remoteEntry.d) ? 0 : 1;
  const sides = inOrder(pass, task, own, theirs, base);
  const joined = joinNotes(sides);
  const isNews = !isDeepStrictEqual(pickDatedWords(joined), pickDatedWords(theirs));
  const losers = findLosers(sides, joined);
  storage.transaction(() => {
    if (losers.includes(theirs)) storage.keepNoteVersion(fileId, theirs);
    if (losers.includes(own) || isBuried(task, own, joined, base)) storage.keepNoteVersion(fileId, own);
    const stored = { ...(isNews ? joined : theirs), is_deleted };
    const deletedAt = remoteEntry.d ? remoteEntry.t : own.updated_at;
    storage.upsertNote(is_deleted ? { ...stored, updated_at: deletedAt } : stored, true, own);
    storage.agreeOnNote(theirs);
  });
  events.emit('localDataChanged', { kind: 'note', syncId: fileId, replaced: own });

  const note = storage.getNoteById(fileId) ?? joined;
  task.hasSecuredRemote = true;
  task.joinedText = theirs.content;
  task.expectedLocal = note;
  const isPublished = !isNews && is_deleted === remoteEntry.d;
  task.localEntry = isPublished ? remoteEntry : passOnMark(noteEntry(pass, note, cachedEntry), task);
  if (isNews || !(isPublished || is_deleted)) await uploadNote(pass, task, note, findings);
}

/** An empty quick note goes to the trash by itself, and somebody may have written in it elsewhere. */
function wasFilled([gone, living]: readonly [gone: NoteItem, living: NoteItem]): boolean {
  return gone.content === '' && gone.title === '' && (living.content !== '' || living.title !== '');
}

/** Nothing where the text is the one that this device knows. */
async function readNewText(pass: Pass, task: SyncTask): Promise<string | undefined> {
  const { remotePath, remoteEntry, localEntry, cachedEntry } = task;
  if (!remoteEntry || [cachedEntry?.h, localEntry?.h].includes(remoteEntry.h)) return undefined;
  if (remoteEntry.d || pass.sent.has(remotePath)) {
    const text = await downloadTextIfThere(pass.client, remotePath);
    const isNamed = text !== null && matchesNoteHash(text, remoteEntry);
    // A deletion may name a text that only its own device has, and a pass that broke off has sent the joined one already.
    if (!isNamed && (remoteEntry.d || text === null || pass.sent.isOwn(remotePath, text))) return undefined;
  }
  return (await fetchNote(pass, task, remoteEntry))?.content;
}

/** The note as the server has it. */
function asNote({ remoteEntry }: SyncTask, own: NoteItem, content: string): NoteItem {
  if (!remoteEntry || hasLostItsMeta(remoteEntry)) return { ...own, content };
  const { meta, c, t } = remoteEntry;
  return {
    ...own,
    ...readFiling(meta, own.title),
    meta: readExtra(meta) ?? own.meta,
    content,
    created_at: c || own.created_at,
    updated_at: t,
  };
}

function inOrder(
  { deviceId }: Pass,
  { cachedEntry, remoteEntry, choice }: SyncTask,
  own: NoteItem,
  theirs: NoteItem,
  base: string | undefined,
): NoteSides {
  const isTheirsLater = choice
    ? choice === 'remote'
    : isLater({ t: theirs.updated_at, dev: remoteEntry?.dev }, { t: own.updated_at }, deviceId);
  const [earlier, later] = isTheirsLater ? [own, theirs] : [theirs, own];
  const meta = cachedEntry?.meta;
  // Who has chosen one text doesn't want the other.
  const content = choice ? undefined : (base ?? findCommonText(own.note_type, own.content, theirs.content));
  const created_at = wholeSeconds(cachedEntry?.c || own.created_at);
  const names = havePartedNames(meta, remoteEntry?.meta) ? { tags: '' } : {};
  return {
    base: { ...readFiling(meta), ...names, meta: readExtra(meta) ?? null, content, created_at },
    earlier,
    later,
  };
}

/** Whether words of this device go that the other side has never seen, although nobody has changed them here since. */
function isBuried(task: SyncTask, own: NoteItem, joined: NoteItem, base: string | undefined): boolean {
  const { remoteEntry, cachedEntry } = task;
  if (!remoteEntry || !cachedEntry || !hasOtherWords(own, joined)) return false;
  const isPutBack = remoteEntry.t < cachedEntry.t;
  const hasNewNames = !hasLostItsMeta(remoteEntry) && losesNames(cachedEntry.meta ?? {}, remoteEntry.meta);
  const isTextBuried = own.content === base && !supersedes({ ...task, localEntry: cachedEntry }, own, joined);
  return isPutBack || hasNewNames || isTextBuried;
}
