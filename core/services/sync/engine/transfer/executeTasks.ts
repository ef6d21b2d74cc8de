import { errorMessage } from '../../../../../common/errorMessage';
import type { SyncResult } from '../../../../../common/types/sync/syncService';
import { errorCode } from '../../../../utils/codedError';
import { withoutRowId } from '../../records';
import { isNoteId, SETTINGS_ID, TODOS_ID } from '../manifest/manifest';
import type { Pass } from '../Pass';
import { sayOther } from '../planning/decideOperation';
import type { Scan } from '../planning/scan';
import { MANIFEST_DANGLING_ENTRY, type Operation, type SyncTask, taskKey } from '../planning/tasks';
import { downloadSettings, uploadSettings } from '../settings';
import { downloadNote } from './downloadNote';
import { joinNote } from './joinNote';
import { downloadTodos, executeMergeTodos, sendTodos } from './todos';
import { uploadNote } from './uploadNote';

export type Execution = Required<Omit<SyncResult, 'duration'>>;

type Counter = 'uploaded' | 'downloaded' | 'deleted' | 'skipped';

interface Work {
  readonly run?: (pass: Pass, task: SyncTask, scan: Scan) => Promise<void> | void;
  readonly counts: readonly Counter[];
}

const WORK: Readonly<Record<Operation, Work>> = {
  upload: { run: executeUpload, counts: ['uploaded'] },
  download: { run: executeDownload, counts: ['downloaded'] },
  join: { run: joinNote, counts: ['downloaded', 'uploaded'] },
  'delete-local': { run: executeDeleteLocal, counts: ['deleted'] },
  'upload-delete': { run: executeUploadDelete, counts: ['deleted'] },
  'merge-todos': { run: executeMergeTodos, counts: ['downloaded', 'uploaded'] },
  same: { run: rememberSame, counts: ['skipped'] },
};

/** One after the other. A task that fails stops none of the rest. */
export async function executeTasks(pass: Pass, scan: Scan): Promise<Execution> {
  const counts = { uploaded: 0, downloaded: 0, deleted: 0, skipped: 0 };
  const errorDetails: { fileId: string; error: string }[] = [];
  const successfulTaskKeys: string[] = [];
  const danglingFileIds: string[] = [];
  for (const task of scan.tasks) {
    const { fileId, operation } = task;
    try {
      await WORK[operation].run?.(pass, task, scan);
      for (const counter of WORK[operation].counts) counts[counter] += 1;
      successfulTaskKeys.push(taskKey(task));
      if (task.assetError) errorDetails.push({ fileId, error: task.assetError });
    } catch (error) {
      if (errorCode(error) === MANIFEST_DANGLING_ENTRY) {
        pass.log.info(`[Execution] 检测到悬挂条目，待 commit 清理: ${fileId}`);
        danglingFileIds.push(fileId);
        counts.skipped += 1;
      } else {
        pass.log.error(`任务执行失败: ${fileId}`, error);
        errorDetails.push({ fileId, error: errorMessage(error) });
      }
    }
  }
  const errors = errorDetails.length;
  return { success: errors === 0, ...counts, errors, errorDetails, successfulTaskKeys, danglingFileIds };
}

async function executeUpload(pass: Pass, task: SyncTask, scan: Scan): Promise<void> {
  pass.log.info(`[Upload] ${task.fileId}`);
  if (task.expectedLocal) return uploadNote(pass, task, task.expectedLocal, scan);
  if (task.fileId === TODOS_ID) return sendTodos(pass, task, scan.snapshot.localTodos.values());
  // A list that the index doesn't name yet is one that another device is just sending.
  await pass.client.prepareWrite(task.remotePath, () => task.remoteEntry !== undefined);
  await uploadSettings(pass, task, scan);
}

async function executeDownload(pass: Pass, task: SyncTask, { snapshot }: Scan): Promise<void> {
  pass.log.info(`[Download] ${task.fileId}`);
  if (task.fileId === TODOS_ID) await downloadTodos(pass, task, snapshot.localTodos);
  else if (task.fileId === SETTINGS_ID) await downloadSettings(pass, task);
  else if (task.remoteEntry) await downloadNote(pass, task, task.remoteEntry);
}

/** The first pass of this edition may find both sides alike. */
function rememberSame({ storage }: Pass, { fileId }: SyncTask, { snapshot }: Scan): void {
  if (fileId === TODOS_ID) storage.rememberAgreedTodos([...snapshot.localTodos.values()].map(withoutRowId));
}

/** Stamped "now", the deletion would beat a restore or an edit that another device has made since. */
async function executeDeleteLocal(pass: Pass, task: SyncTask, scan: Scan): Promise<void> {
  const { log, storage, events } = pass;
  const { fileId, remoteEntry, expectedLocal } = task;
  log.info(`[Delete Local] ${fileId}`);
  if (!isNoteId(fileId)) {
    log.info(`[Delete Local] 跳过 ${fileId} 删除`);
    return;
  }
  await pass.saveTyped(); // The user may have begun to write in the note after the pass had read it.
  if (hasUnsharedWords(task)) return joinNote(pass, task, scan);
  storage.softDeleteNote(fileId, true, remoteEntry?.t, expectedLocal);
  log.info(`[Delete Local] 已软删除本地笔记: ${fileId}`);
  events.emit('localDataChanged', { kind: 'note', syncId: fileId });
}

/** The deletion travels in the index alone, so no index ever names a file that is gone. */
async function executeUploadDelete(pass: Pass, task: SyncTask, scan: Scan): Promise<void> {
  pass.log.info(`[Upload Delete] ${task.fileId}`);
  if (hasUnsharedWords(task)) await joinNote(pass, task, scan);
}

/** Somebody may take the note out of the trash on either side. */
function hasUnsharedWords({ localEntry, remoteEntry, cachedEntry }: SyncTask): boolean {
  return Boolean(localEntry && remoteEntry && cachedEntry && sayOther(localEntry, remoteEntry));
}
