import { isDeepStrictEqual } from 'node:util';
import { errorMessage } from '../../../../../common/errorMessage';
import type { SyncManifest } from '../../../../../common/types/sync/sync';
import { isTimestamped, settingsValues, validateSettings, validateTodos } from '../../payloadValidation';
import { uploadAllWhiteboardPreviews } from '../assets/previews';
import { downloadTodoAssets } from '../assets/textAssets';
import { downloadWallpaper, uploadWallpaper } from '../assets/wallpaper';
import { cacheToKeep } from '../manifest/cacheToKeep';
import { generateManifest, type LocalSnapshot, readSnapshot } from '../manifest/localManifest';
import { placeholderEntry, SETTINGS_ID, TODOS_ID } from '../manifest/manifest';
import { isOn, type Pass } from '../Pass';
import { getRemotePath, inRoot, listNoteFiles, manifestPath, notePath, SUBFOLDERS } from '../remoteFolder';
import { applyRemoteSettings } from '../settings';
import { applyRemoteTodos, mergeTodoLists, uploadTodos } from '../transfer/todos';
import { uploadAllNoteAttachments, uploadAllNoteImages, uploadAllNotes } from './cleanSlateNotes';

/**
 * Fills a folder that has no index, and answers the number of files. No index doesn't mean no data: nothing there is
 * overwritten. Nothing is taken back after a failure either; the next pass accepts what has arrived.
 */
export async function initializeCleanSlate(pass: Pass, cached: SyncManifest | null): Promise<number> {
  await createFolders(pass);
  const hadTodos = await createUnlessThere(pass, TODOS_ID, []);
  const hadSettings = await createUnlessThere(pass, SETTINGS_ID, {});
  if (hadTodos && isOn(pass, 'todos')) await takeInTodos(pass);
  if (hadSettings && isOn(pass, 'settings')) await takeInSettings(pass);

  const snapshot = readSnapshot(pass, { withTrashedNotes: false });
  const notes = [...snapshot.localNotes.values()];
  let uploaded = Number(!hadTodos) + Number(!hadSettings) + (await uploadAllNotes(pass, notes));
  if (isOn(pass, 'images')) uploaded += await uploadAllNoteImages(pass, notes);
  if (isOn(pass, 'attachments')) uploaded += await uploadAllNoteAttachments(pass, notes);
  if (isOn(pass, 'images')) uploaded += await uploadAllWhiteboardPreviews(pass, notes);
  await publishLists(pass, snapshot);

  const own = generateManifest(pass, snapshot, cached, null);
  const manifest = isOn(pass, 'notes') ? await withPlaceholders(pass, own) : own;
  await pass.client.publishJson(manifestPath(pass), manifest);
  pass.cache.saveLocalManifest(cacheToKeep(pass, manifest, cached));
  pass.sent.forget(notes.map((note) => notePath(pass, note)));
  pass.log.info('[Init] 云端初始化完成！');
  return uploaded + 1;
}

async function createFolders(pass: Pass): Promise<void> {
  await pass.client.createDirectory(inRoot(pass, '')).catch((cause: unknown) => {
    throw new Error(`初始化目录失败：${errorMessage(cause)}`, { cause });
  });
  try {
    for (const folder of SUBFOLDERS) await pass.client.createDirectory(inRoot(pass, folder));
  } catch (error) {
    pass.log.info('[Init] 子目录创建失败:', errorMessage(error));
    throw error;
  }
}

/** Whether the file was there. */
async function createUnlessThere(pass: Pass, id: string, empty: object): Promise<boolean> {
  const path = getRemotePath(pass, id);
  const text = JSON.stringify(empty);
  // Half of an empty list, left by this device, would stop every later attempt.
  const isOwnRemnant = async () => {
    if (!pass.sent.has(path)) return false;
    const found = await pass.client.downloadText(path);
    return found !== text && pass.sent.isOwn(path, found);
  };
  const isThere = (await pass.client.exists(path)) && !(await isOwnRemnant());
  if (!isThere) {
    pass.sent.record([{ path, text }]);
    await pass.client.uploadJson(path, empty);
  }
  pass.sent.forget([path]);
  return isThere;
}

async function takeInTodos(pass: Pass): Promise<void> {
  const remote = validateTodos(await pass.client.downloadJson(getRemotePath(pass, TODOS_ID)));
  const { byId } = mergeTodoLists([...pass.storage.getAllTodos().values()], remote);
  const winners = remote.filter((todo) => byId.get(todo.id) === todo);
  await downloadTodoAssets(pass, winners);
  applyRemoteTodos(pass, winners);
}

async function takeInSettings(pass: Pass): Promise<void> {
  const remote = validateSettings(await pass.client.downloadJson(getRemotePath(pass, SETTINGS_ID)));
  if (Object.keys(settingsValues(remote)).length === 0) return;
  if (isTimestamped(remote)) {
    applyRemoteSettings(pass, remote, '[Init]');
    await downloadWallpaper(pass, pass.storage.getAllSettings());
  } else if (!isDeepStrictEqual(remote, pass.storage.getAllSettings())) {
    throw new Error('云端索引缺失且已有设置与本地不同，已保留数据，请恢复云端索引');
  }
}

async function publishLists(pass: Pass, snapshot: LocalSnapshot): Promise<void> {
  const { localTodos, localSettings: values, localSettingsTimestamps: timestamps } = snapshot;
  if (localTodos.size > 0) await uploadTodos(pass, localTodos.values());
  if (Object.keys(values).length > 0) {
    await pass.client.publishJson(getRemotePath(pass, SETTINGS_ID), {
      __schema: 'kv-ts',
      values,
      timestamps,
    });
    await uploadWallpaper(pass, values);
  }
}

/** Without an entry, the notes that only other devices had would never be seen again. */
async function withPlaceholders(pass: Pass, manifest: SyncManifest): Promise<SyncManifest> {
  const names = await listNoteFiles(pass).catch((error: unknown) => {
    pass.log.error('[Init] 扫描云端 notes/ 目录失败，停止发布不完整索引', error);
    throw error;
  });
  const files = new Map(Object.entries(manifest.files));
  for (const name of names) {
    const [id, ext] = [name.slice(0, -3), name.slice(-3).toLowerCase()];
    if (files.has(id)) continue;
    files.set(id, placeholderEntry(ext));
    pass.log.info(`[Init] 发现云端独有笔记，已登记到 manifest: ${id}${ext}`);
  }
  return { ...manifest, files: Object.fromEntries(files) };
}
