import type { SyncManifest } from '../../../../../common/types/sync/sync';
import { takeTurns } from '../../../../utils/time/takeTurns';
import type { SettingsWithTimestamps } from '../../records';
import type { LocalSnapshot } from '../manifest/localManifest';
import { categoryOf, entryOf, hasLostItsMeta, TODOS_ID } from '../manifest/manifest';
import { isOn, type Pass } from '../Pass';
import { getRemotePath, notePath } from '../remoteFolder';
import { readAsAlike } from '../transfer/alikeTodos';
import { askAboutConflict } from '../transfer/askAboutConflict';
import { ignoreView } from './boardViews';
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
  for (const id of new Set([...Object.keys(remoteManifest.files), ...Object.keys(localManifest.files)])) {
    if (!isOn(pass, categoryOf(id))) {
      pass.log.info(`[Decide] ${id}: 类别已禁用，跳过同步`);
      continue;
    }
    await letOthersIn();
    const entries = {
      remoteEntry: entryOf(remoteManifest, id),
      localEntry: entryOf(localManifest, id),
      cachedEntry: entryOf(cachedManifest, id),
    };
    const decision = await decide(pass, id, entries, findings);
    if (!decision) continue;
    const { operation } = decision;
    const tag = operation.includes('delete') ? '[Delete Sync]' : '[Decide]';
    if (operation !== 'skip') pass.log.info(`${tag} ${id}: ${operation}`);
    tasks.push(createTask(pass, id, entries, decision, findings));
  }
  // The user waits for these.
  return [...tasks.filter((task) => task.isChosen), ...tasks.filter((task) => !task.isChosen)];
}

async function decide(pass: Pass, id: string, entries: Entries, findings: Findings): Promise<Verdict | null> {
  const circumstances = {
    deviceId: pass.deviceId,
    now: pass.now(),
    isPurged: findings.snapshot.purgedNoteIds.has(id),
    hasLeakedSettings: findings.remoteSettings.hasDeviceLocal,
  };
  const judge = (sides: Entries) => decideOperation(id, sides, circumstances);
  const verdict = judge(id === TODOS_ID ? readAsAlike(pass, entries) : entries);
  const note = findings.snapshot.localNotes.get(id);
  confirmSent(pass, id, entries.remoteEntry);
  if (!verdict || !note || note.is_deleted) return verdict;
  if (verdict.operation === 'upload' && !verdict.isConflict) return verdict;
  if (await hasUnfinishedUpload(pass, note, entries)) return { operation: 'upload' };
  if (verdict.operation === 'skip') pass.sent.forget([notePath(pass, note)]);
  if (!verdict.isConflict) return verdict;
  const drawn = await ignoreView(pass, note, entries);
  const clear = drawn === entries ? null : judge(drawn);
  if (clear) return { ...clear, localEntry: drawn.localEntry };
  const choice = await askAboutConflict(pass, note, entries);
  return choice ? { operation: choice, isChosen: true } : verdict;
}

function createTask(
  pass: Pass,
  fileId: string,
  entries: Entries,
  decision: Decision,
  findings: Findings,
): SyncTask {
  const { remoteEntry } = entries;
  const localEntry = decision.localEntry ?? entries.localEntry;
  const isUpload = decision.operation === 'upload';
  const isDownload = decision.operation === 'download';
  const note = findings.snapshot.localNotes.get(fileId) ?? null;
  const isUnseen = isDownload && note && pass.sent.hasText(notePath(pass, note), note.content);
  return {
    ...entries,
    ...decision,
    localEntry: isUpload ? passOnMark(localEntry, entries) : localEntry,
    ...(isDownload && remoteEntry && hasLostItsMeta(remoteEntry) && { keepLocalMeta: true }),
    ...(isUnseen && { isLocalTextUnseen: true }),
    fileId,
    remotePath: getRemotePath(pass, fileId, (isUpload ? localEntry : (remoteEntry ?? localEntry))?.ext),
    expectedLocal: note,
  };
}
