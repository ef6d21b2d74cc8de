/*
 * Keeps a JSON record on disk of the notes that still lack files, as a map from note id to the
 * categories owed. oweAssets adds a note, and retryPendingAssets goes through the record,
 * downloads again and writes back what is still owed. A category leaves a note's list once its
 * download succeeds, and the note leaves the record with its last category.
 */
import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../../../common/errorMessage';
import { isRecord } from '../../../../../common/isRecord';
import type { NoteItem } from '../../../../../common/types/sync/sync';
import { writeFileAtomicSync } from '../../../../utils/files/atomicFile';
import { isOn, type Pass } from '../Pass';
import { downloadNoteAttachments } from './attachments';
import { downloadNoteImages } from './images';

/**
 * Also stands in for a recorded value that is not a list: both categories are then tried.
 */
const FILE_CATEGORIES = ['images', 'attachments'] as const;

interface Failure {
  readonly fileId: string;
  readonly error: string;
}

/** Remembers that a note has arrived without all its files. */
export function oweAssets(pass: Pass, syncId: string): void {
  const owed = FILE_CATEGORIES.filter((category) => isOn(pass, category));
  // Loading, changing and saving happen without an await, so two calls can't overwrite each
  // other's entry. An earlier entry for the same note is replaced.
  savePendingAssets(pass, loadPendingAssets(pass).set(syncId, owed));
}

/** Fetches what earlier passes left owed, and answers what fails again. A category that is off waits. */
export async function retryPendingAssets(pass: Pass): Promise<Failure[]> {
  if (!isOn(pass, 'notes') || !existsSync(getPendingAssetsPath(pass))) return [];
  const pending = loadPendingAssets(pass);
  const failures: Failure[] = [];
  for (const [syncId, owed] of pending) {
    const note = pass.storage.getNoteById(syncId, false);
    // A note that storage no longer gives owes nothing, and its entry is dropped.
    const left = note
      ? await fetchOwed(pass, note, Array.isArray(owed) ? owed : FILE_CATEGORIES, failures)
      : [];
    // Changing the map inside its own loop works here: setting an existing key keeps its place,
    // and deleting the current one skips no other.
    if (left.length > 0) pending.set(syncId, left);
    else pending.delete(syncId);
  }
  savePendingAssets(pass, pending);
  return failures;
}

/** Each account and folder has its own. */
export function getPendingAssetsPath({
  config,
  userDataPath,
}: Pick<Pass, 'config' | 'userDataPath'>): string {
  // A change in the address, the user name or the root path leads to another file, so what is owed
  // to one account is not looked for in another.
  const account = createHash('sha256').update(`${config.baseUrl}|${config.username}|${config.rootPath}`);
  return path.join(userDataPath, `sync-assets-${account.digest('hex').slice(0, 20)}.json`);
}

/** Answers the categories that stay owed. */
async function fetchOwed(pass: Pass, note: NoteItem, owed: readonly unknown[], failures: Failure[]) {
  const left: unknown[] = [];
  for (const category of owed) {
    const download = category === 'images' ? downloadNoteImages : downloadNoteAttachments;
    // Each category has its own try, so pictures that fail don't keep the attachments from being
    // fetched.
    try {
      if (pass.config.syncCategories.some((on) => on === category)) await download(pass, note);
      else left.push(category);
    } catch (error) {
      left.push(category);
      failures.push({ fileId: note.id, error: `图片或附件仍待补全：${errorMessage(error)}` });
    }
  }
  return left;
}

function loadPendingAssets(pass: Pass): Map<string, unknown> {
  const file = getPendingAssetsPath(pass);
  const pending: unknown = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
  // Throws instead of starting with an empty map, because the next save would then wipe out the
  // record.
  if (!isRecord(pending)) throw new Error('资源重试记录损坏');
  return new Map(Object.entries(pending));
}

function savePendingAssets(pass: Pass, pending: ReadonlyMap<string, unknown>): void {
  writeFileAtomicSync(getPendingAssetsPath(pass), JSON.stringify(Object.fromEntries(pending)));
}
