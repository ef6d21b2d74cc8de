import type { SyncManifest } from '../../../../../common/types/sync/sync';
import { takeTurns } from '../../../../utils/time/takeTurns';
import type { SettingsWithTimestamps } from '../../records';
import { grewOutOf, partedFrom } from '../manifest/lineage';
import type { LocalSnapshot } from '../manifest/localManifest';
import { categoryOf, entryOf, isNoteId, TODOS_ID, UNKNOWN_TEXT } from '../manifest/manifest';
import { isOn, type Pass } from '../Pass';
import { getRemotePath, notePath } from '../remoteFolder';
import { readAsAlike } from '../transfer/alikeTodos';
import { askAboutConflict } from '../transfer/askAboutConflict';
import { findAgreedEntry } from './agreedNotes';
import { decideOperation, type Verdict } from './decideOperation';
import { confirmSent, hasUnfinishedUpload, passOnMark } from './sentTexts';
import type { Decision, Entries, SyncTask } from './tasks';

/** All that a scan has found. */
export interface Findings {
  readonly remoteManifest: SyncManifest;
  readonly localManifest: SyncManifest;
  readonly cachedManifest: SyncManifest | null;
  readonly snapshot: LocalSnapshot;
  readonly remoteSettings: {
    readonly isTimestamped: boolean;
    readonly hasDeviceLocal: boolean;
    /** Of an earlier edition. Left out here, they would be sent to and fro for ever. */
    readonly formerlyShared: SettingsWithTimestamps;
  };
}

/** One after the other, as a decision may wait for the user. */
export async function computeSyncTasks(pass: Pass, findings: Findings): Promise<SyncTask[]> {
  const { remoteManifest, localManifest, cachedManifest } = findings;
  const tasks: SyncTask[] = [];
  const letOthersIn = takeTurns();
  // An id in both indexes is visited once, and one that stands only in the cache is not visited at
  // all.
  for (const id of new Set([...Object.keys(remoteManifest.files), ...Object.keys(localManifest.files)])) {
    if (!isOn(pass, categoryOf(id))) {
      pass.log.info(`[Decide] ${id}: 类别已禁用，跳过同步`);
      continue;
    }
    await letOthersIn();
    const found = {
      remoteEntry: entryOf(remoteManifest, id),
      localEntry: entryOf(localManifest, id),
      cachedEntry: entryOf(cachedManifest, id),
    };
    // From here on the corrected entry takes the place of the cached one, for the verdict as well
    // as for the task.
    const entries = { ...found, cachedEntry: findAgreed(pass, id, found) };
    const decision = await decide(pass, id, entries, findings);
    if (!decision) continue;
    const { operation } = decision;
    const tag = operation.includes('delete') ? '[Delete Sync]' : '[Decide]';
    // An operation of 'same' isn't logged but still becomes a task; only a null verdict yields
    // none.
    if (operation !== 'same') pass.log.info(`${tag} ${id}: ${operation}`);
    tasks.push(createTask(pass, id, entries, decision, findings));
  }
  // The user waits for these.
  return [...tasks.filter((task) => task.choice), ...tasks.filter((task) => !task.choice)];
}

/** What both sides last had, as far as whoever wrote the server's entry has seen that. */
function findAgreed(pass: Pass, id: string, entries: Entries): Entries['cachedEntry'] {
  const { remoteEntry, cachedEntry } = entries;
  if (isNoteId(id)) return findAgreedEntry(pass, id, entries);
  if (id !== TODOS_ID || !remoteEntry) return cachedEntry;
  // An entry knows its own text and its ancestors: one with the fingerprint B that grew out of A
  // knows A and B, but not C.
  const knows = (entry: Entries['cachedEntry'], h: string) => entry?.h === h || grewOutOf(entry, { h });
  // Stands before the check for a cached entry, so that lists already sent can be agreed on even
  // when the cache is lost.
  pass.storage.agreeOnSentTodos((h) => knows(remoteEntry, h) || knows(cachedEntry, h));
  if (!cachedEntry) return undefined;
  // If the cache has X and the server Y, both grown out of A and neither out of the other, X is no
  // longer common ground.
  if (partedFrom(remoteEntry, cachedEntry)) pass.storage.doubtAgreedTodos();
  else if (!pass.storage.lacksAgreedTodos()) return cachedEntry;
  // No fingerprint matches this one, so neither side can pass for unchanged, while the other
  // fields of the cached entry remain.
  return { ...cachedEntry, h: UNKNOWN_TEXT };
}

async function decide(pass: Pass, id: string, entries: Entries, findings: Findings): Promise<Verdict | null> {
  const circumstances = {
    deviceId: pass.deviceId,
    now: pass.now(),
    isPurged: findings.snapshot.purgedNoteIds.has(id),
    hasLeakedSettings: findings.remoteSettings.hasDeviceLocal,
  };
  // The adapted entries serve the verdict alone; the steps below and the task keep the real ones.
  const sides = id === TODOS_ID ? readAsAlike(pass, entries) : entries;
  const verdict = decideOperation(id, sides, circumstances);
  const note = findings.snapshot.localNotes.get(id);
  // Comes before the early returns, so ids without a verdict or a local note are confirmed too.
  confirmSent(pass, id, entries.remoteEntry);
  if (!verdict || !note || note.is_deleted) return verdict;
  // A plain upload sends the local text anyway, so an unfinished one needs no further look.
  if (verdict.operation === 'upload' && !verdict.isConflict) return verdict;
  // The new verdict carries no isConflict, so finishing an upload overrides even a conflict, and
  // the user isn't asked.
  if (await hasUnfinishedUpload(pass, note, entries)) return { operation: 'upload' };
  // Only after the check for an unfinished upload, which would still need this record.
  if (verdict.operation === 'same') pass.sent.forget([notePath(pass, note)]);
  // A new computer doesn't begin with questions.
  if (!verdict.isConflict || entries.cachedEntry?.h === UNKNOWN_TEXT) return verdict;
  // Without an answer the verdict of decideOperation stands as it is.
  const choice = await askAboutConflict(pass, note, entries);
  return choice ? { ...verdict, choice } : verdict;
}

function createTask(
  pass: Pass,
  fileId: string,
  entries: Entries,
  decision: Decision,
  findings: Findings,
): SyncTask {
  const { remoteEntry, localEntry } = entries;
  const isUpload = decision.operation === 'upload';
  const note = findings.snapshot.localNotes.get(fileId) ?? null;
  // Marks a task that isn't an upload although the note's present text is among those recorded as
  // sent.
  const isUnseen = !isUpload && note && pass.sent.hasText(notePath(pass, note), note.content);
  // The order matters: localEntry comes after the spread entries, so the marked one wins. The
  // extension follows the side whose file is meant, so a download of a '.wb' note uses the
  // server's entry, and the local one only where the server has none.
  return {
    ...entries,
    ...decision,
    localEntry: isUpload ? passOnMark(localEntry, entries) : localEntry,
    ...(isUnseen && { isLocalTextUnseen: true }),
    fileId,
    remotePath: getRemotePath(pass, fileId, (isUpload ? localEntry : (remoteEntry ?? localEntry))?.ext),
    expectedLocal: note,
  };
}
