/*
 * Recovers from a pass that broke off during its commit, using what the local cache then holds:
 * the pending index itself, the base it was built on, and the caches to keep if the commit
 * succeeds or is dropped. With an index on the server, its files are compared with the pending
 * ones and the base; with none, the server's files must bear out the pending index first.
 * Publishing comes before saving the cache, so a failure between the two leaves the marker for
 * another try.
 */
import { isDeepStrictEqual } from 'node:util';
import type { SyncManifest, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { settingsValues, validateSettings, validateTodos } from '../../payloadValidation';
import { publishShared, readShared } from '../../sharedFiles';
import { calculateSettingsHash, calculateTodosHash } from '../../utils/hash';
import type { Pass } from '../Pass';
import { getRemotePath, listNoteFiles, manifestPath } from '../remoteFolder';
import type { CachedManifest } from './ManifestCache';
import {
  entryOf,
  extensionOf,
  isValidManifest,
  matchesNoteHash,
  noteEntries,
  SETTINGS_ID,
  TODOS_ID,
} from './manifest';

interface Settled {
  readonly remoteManifest: SyncManifest;
  readonly cachedManifest: SyncManifest | null;
}

/** Finishes the commit of a pass that broke off, or takes it back where the server has moved on since. */
export async function settlePendingCommit(pass: Pass, remote: SyncManifest): Promise<Settled> {
  const marker = await pass.cache.loadLocalManifest();
  if (!marker?._pendingCommit) return { remoteManifest: remote, cachedManifest: marker };
  const { _pendingBase: base, _pendingLocalCache: next, _pendingPreviousCache: previous } = marker;
  // Without a valid base and next cache nobody can tell whether the server has moved on, so this
  // stops before either side is written.
  if (!isValidManifest(base, pass.now()) || !isValidManifest(next, pass.now())) {
    throw new Error('旧版未完成同步缺少恢复快照，已停止自动覆盖云端索引；请先备份并检查同步状态');
  }
  const goOn = async (remoteManifest: SyncManifest, cachedManifest: SyncManifest) => {
    await pass.cache.saveLocalManifest(cachedManifest);
    return { remoteManifest, cachedManifest };
  };

  const pending = pendingManifest(marker);
  // The index had already arrived and only the cache was left to write. Just the files count, so a
  // different last_synced_at doesn't matter.
  if (isDeepStrictEqual(remote.files, pending.files)) return goOn(pending, next);
  // The pending index may replace only the base it grew from. Otherwise the server's index stands
  // and the previous cache returns, or an empty one if that isn't valid.
  if (!isDeepStrictEqual(remote.files, base.files) || !(await hasItsTexts(pass, pending, base))) {
    return goOn(remote, isValidManifest(previous, pass.now()) ? previous : { version: 3, files: {} });
  }
  await publishShared(pass, manifestPath(pass), pending);
  return goOn(pending, next);
}

/** Publishes the index of a pass that broke off in place of a lost one, if it describes every file on the server. */
export async function restoreMissingManifest(pass: Pass, marker: CachedManifest): Promise<SyncManifest> {
  const { client } = pass;
  const { _pendingBase: base, _pendingLocalCache: next } = marker;
  if (!isValidManifest(base, pass.now()) || !isValidManifest(next, pass.now())) {
    throw new Error('云端索引缺失且本机恢复快照不完整，请恢复云端索引');
  }
  const pending = pendingManifest(marker);
  // A checklist: each pending note strikes off its file, and a missing file fits only a deletion.
  // Names left at the end are files that the pending index doesn't know.
  const names = new Set(await listNoteFiles(pass));
  for (const [id, entry] of noteEntries(pending)) {
    const name = id + extensionOf(entry);
    const fits = names.delete(name) ? await describesFile(pass, id, entry, entryOf(base, id)) : entry.d === 1;
    if (!fits) throw differs(name);
  }
  if (names.size > 0) throw differs('云端笔记列表');

  const todos = validateTodos(await readShared(pass, getRemotePath(pass, TODOS_ID)));
  if (calculateTodosHash(todos) !== entryOf(pending, TODOS_ID)?.h) throw differs('todos.json');
  const settings = settingsValues(validateSettings(await readShared(pass, getRemotePath(pass, SETTINGS_ID))));
  if (calculateSettingsHash(settings) !== entryOf(pending, SETTINGS_ID)?.h) throw differs('settings.json');

  // Another device may have put an index back during the downloads above, and publishing would
  // write over it.
  if (await client.exists(manifestPath(pass))) throw new Error('云端索引已恢复，请重新同步');
  await publishShared(pass, manifestPath(pass), pending);
  await pass.cache.saveLocalManifest(next);
  return pending;
}

/**
 * Strips the recovery fields, so that they are neither compared nor published.
 */
function pendingManifest(marker: CachedManifest): SyncManifest {
  const { _pendingCommit, _pendingBase, _pendingLocalCache, _pendingPreviousCache, ...manifest } = marker;
  return manifest;
}

/** Another device may have written a text without having published its index yet. */
async function hasItsTexts(pass: Pass, pending: SyncManifest, base: SyncManifest): Promise<boolean> {
  for (const [id, entry] of noteEntries(pending)) {
    // Only live Markdown notes whose fingerprint differs from the base are downloaded; with 500
    // notes and two changed texts, that is two downloads.
    if (entry.d || entry.ext !== '.md' || entry.h === entryOf(base, id)?.h) continue;
    if (!matchesNoteHash(await pass.client.downloadText(getRemotePath(pass, id)), entry)) return false;
  }
  return true;
}

/** A deletion sends no text, so the file of a deleted note may still be the one from before. */
async function describesFile(pass: Pass, id: string, entry: SyncManifestEntry, base?: SyncManifestEntry) {
  if (entry.d && isDeepStrictEqual(entry, base)) return true;
  const text = await pass.client.downloadText(getRemotePath(pass, id, entry.ext));
  // For a new deletion, either the text of the pending entry or that of the base fits.
  return matchesNoteHash(text, entry) || (entry.d === 1 && base !== undefined && matchesNoteHash(text, base));
}

function differs(name: string): Error {
  return new Error(`云端索引缺失且 ${name} 与待提交快照不同，已保留数据，请恢复云端索引`);
}
