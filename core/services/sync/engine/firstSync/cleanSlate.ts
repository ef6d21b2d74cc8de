import { isDeepStrictEqual } from 'node:util';
import { errorMessage } from '../../../../../common/errorMessage';
import type { SyncManifest } from '../../../../../common/types/sync/sync';
import type { SyncResult } from '../../../../../common/types/sync/syncService';
import { isTimestamped, settingsValues, validateSettings, validateTodos } from '../../payloadValidation';
import type { ListedTodo } from '../../records';
import { publishShared, readShared } from '../../sharedFiles';
import { calculateTodosHash } from '../../utils/hash';
import { DeadLinkError } from '../assets/files';
import { uploadAllWhiteboardPreviews } from '../assets/previews';
import { downloadTodoAssets, listNamedFiles } from '../assets/textAssets';
import { downloadWallpaper, uploadWallpaper } from '../assets/wallpaper';
import { cacheToKeep } from '../manifest/cacheToKeep';
import {
  generateManifest,
  type LocalSnapshot,
  latestChange,
  listEntry,
  readSnapshot,
} from '../manifest/localManifest';
import { placeholderEntry, SETTINGS_ID, TODOS_ID } from '../manifest/manifest';
import { isOn, type Pass } from '../Pass';
import { getRemotePath, inRoot, listNoteFiles, manifestPath, notePath, SUBFOLDERS } from '../remoteFolder';
import { applyRemoteSettings, keepAgreedSettings } from '../settings';
import { applyRemoteTodos, mergeTodoLists, uploadTodos } from '../transfer/todos';
import {
  findDeadLinks,
  uploadAllNoteAttachments,
  uploadAllNoteImages,
  uploadAllNotes,
} from './cleanSlateNotes';

export type Filling = Pick<SyncResult, 'uploaded' | 'errors' | 'errorDetails'>;

/**
 * Fills a folder that has no index, and answers what it did. No index doesn't mean no data: nothing there is
 * overwritten. Nothing is taken back after a failure either; the next pass accepts what has arrived.
 */
export async function initializeCleanSlate(pass: Pass, cached: SyncManifest | null): Promise<Filling> {
  await createFolders(pass);
  // Dropped before anything is merged and set anew only behind the index, so a filling that breaks
  // off leaves no agreement from an earlier folder.
  pass.storage.forgetAgreed();
  const hadTodos = await createUnlessThere(pass, TODOS_ID, []);
  const hadSettings = await createUnlessThere(pass, SETTINGS_ID, {});
  const listedTodos = hadTodos && isOn(pass, 'todos') ? await takeInTodos(pass) : [];
  if (hadSettings && isOn(pass, 'settings')) await takeInSettings(pass);

  const found = await readSnapshot(pass, { withTrashedNotes: false });
  // Decided before any text is sent: without an entry in the index, it would come to other devices without its title.
  const deadLinks = await findDeadLinks(pass, found.localNotes.values());
  // Notes held back here are missing from the uploads, the index and the agreement alike, and come
  // back as errors in the result.
  const localNotes = new Map([...found.localNotes].filter(([id]) => !deadLinks.has(id)));
  const snapshot = { ...found, localNotes };
  const notes = [...localNotes.values()];
  // With both files new and three notes this starts at 1 + 1 + 3 = 5. Notes that the server
  // already had are counted too.
  let uploaded = Number(!hadTodos) + Number(!hadSettings) + (await uploadAllNotes(pass, notes));
  if (isOn(pass, 'images')) uploaded += await uploadAllNoteImages(pass, notes);
  if (isOn(pass, 'attachments')) uploaded += await uploadAllNoteAttachments(pass, notes);
  if (isOn(pass, 'images')) uploaded += await uploadAllWhiteboardPreviews(pass, notes);
  const todosFailure = await publishTodos(pass, snapshot);
  await publishSettings(pass, snapshot);

  const ideal = await generateManifest(pass, snapshot, cached, null);
  const listedEntry = listEntry(latestChange(listedTodos), calculateTodosHash(listedTodos));
  const own = todosFailure ? { ...ideal, files: { ...ideal.files, [TODOS_ID]: listedEntry } } : ideal;
  const manifest = isOn(pass, 'notes') ? await withPlaceholders(pass, own, deadLinks) : own;
  await publishShared(pass, manifestPath(pass), manifest);
  // The former cache still supplies the entries of categories that are off.
  await pass.cache.saveLocalManifest(cacheToKeep(pass, manifest, cached));
  pass.storage.agreeOnSentTodos();
  await pass.storage.agreeOnNotes(notes);
  const { localSettings: values, localSettingsTimestamps: timestamps } = snapshot;
  // The snapshot's values, not the current ones: a setting may have changed while the uploads ran.
  if (isOn(pass, 'settings')) keepAgreedSettings(pass, { values, timestamps });
  const files = notes.flatMap(listNamedFiles).map((file) => inRoot(pass, file));
  // These records served to recognise files from an attempt that broke off; now the index names
  // them.
  pass.sent.forget([...notes.map((note) => notePath(pass, note)), ...files]);
  pass.log.info('[Init] 云端初始化完成！');

  const errorDetails = [...deadLinks].map(([fileId, error]) => ({ fileId, error }));
  if (todosFailure) errorDetails.push({ fileId: TODOS_ID, error: todosFailure });
  // The added one is the index itself. Errors can be above zero although the filling went through.
  return { uploaded: uploaded + 1, errors: errorDetails.length, errorDetails };
}

async function createFolders(pass: Pass): Promise<void> {
  await createRoot(pass).catch((cause: unknown) => {
    throw new Error(`初始化目录失败：${errorMessage(cause)}`, { cause });
  });
  try {
    // One after another, so the first failure ends the filling before any data is sent.
    for (const folder of SUBFOLDERS) await pass.client.createDirectory(inRoot(pass, folder));
  } catch (error) {
    pass.log.info('[Init] 子目录创建失败:', errorMessage(error));
    throw error;
  }
}

/** Where it is there, the folders above it may be closed to this account. */
async function createRoot({ client, config }: Pass): Promise<void> {
  if (!(await client.exists(config.rootPath))) await client.createDirectoryAndParents(config.rootPath);
}

/** Whether the file was there. */
async function createUnlessThere(pass: Pass, id: string, empty: object): Promise<boolean> {
  const path = getRemotePath(pass, id);
  const text = JSON.stringify(empty);
  // Half of an empty list, left by this device, would stop every later attempt.
  const isOwnRemnant = async () => {
    if (!pass.sent.has(path)) return false;
    const found = await pass.client.downloadText(path);
    // For an expected `[]`, a lone `[` that the record knows as ours is written again, while a
    // complete `[]` counts as there.
    return found !== text && pass.sent.isOwn(path, found);
  };
  const isThere = (await pass.client.exists(path)) && !(await isOwnRemnant());
  if (!isThere) {
    // Recorded ahead of the upload: if that throws, the record stays and lets a later attempt know
    // its own remnant.
    pass.sent.record([{ path, text }]);
    await pass.client.uploadJson(path, empty);
  }
  pass.sent.forget([path]);
  return isThere;
}

/** Answers the list that the server holds. */
async function takeInTodos(pass: Pass): Promise<readonly ListedTodo[]> {
  const remote = validateTodos(await readShared(pass, getRemotePath(pass, TODOS_ID)));
  pass.storage.takeCreationTimes(remote);
  const local = pass.storage.getAllTodos();
  // Without an index there is no common base to merge against, hence `undefined`.
  const { news } = mergeTodoLists([...local.values()], remote, undefined, pass.storage.getFormerTodos());
  await downloadTodoAssets(pass, news);
  applyRemoteTodos(pass, news, undefined, remote, local);
  return remote;
}

async function takeInSettings(pass: Pass): Promise<void> {
  const remote = validateSettings(await readShared(pass, getRemotePath(pass, SETTINGS_ID)));
  if (Object.keys(settingsValues(remote)).length === 0) return;
  if (isTimestamped(remote)) {
    // Read before the remote settings are applied, since `downloadWallpaper` compares the old path
    // with the new one.
    const before = pass.storage.getAllSettings();
    applyRemoteSettings(pass, remote, '[Init]');
    // Settings without times can't be merged by age, so only identical ones pass; others end the
    // filling before a note is sent.
    await downloadWallpaper(pass, before);
  } else if (!isDeepStrictEqual(remote, pass.storage.getAllSettings())) {
    throw new Error('云端索引缺失且已有设置与本地不同，已保留数据，请恢复云端索引');
  }
}

/** Answers why the list had to stay here: other devices could not take it in with a dead link. */
async function publishTodos(pass: Pass, { localTodos }: LocalSnapshot): Promise<string | undefined> {
  try {
    // An empty list sends nothing and leaves the server's file as it is.
    if (localTodos.size > 0) await uploadTodos(pass, localTodos.values());
    return undefined;
  } catch (error) {
    if (error instanceof DeadLinkError) return error.message;
    throw error;
  }
}

async function publishSettings(pass: Pass, snapshot: LocalSnapshot): Promise<void> {
  const { localSettings: values, localSettingsTimestamps: timestamps } = snapshot;
  if (Object.keys(values).length === 0) return;
  // Sent ahead of the settings that name it. A failed upload is only logged there and doesn't hold
  // them up.
  await uploadWallpaper(pass, values);
  await publishShared(pass, getRemotePath(pass, SETTINGS_ID), { __schema: 'kv-ts', values, timestamps });
}

/** Without an entry, the notes that only other devices had would never be seen again. */
async function withPlaceholders(
  pass: Pass,
  manifest: SyncManifest,
  leftOut: ReadonlyMap<string, string>,
): Promise<SyncManifest> {
  const names = await listNoteFiles(pass).catch((error: unknown) => {
    pass.log.error('[Init] 扫描云端 notes/ 目录失败，停止发布不完整索引', error);
    throw error;
  });
  const files = new Map(Object.entries(manifest.files));
  for (const name of names) {
    // Counts on an extension of three characters: `abc.MD` gives the id `abc` and `.md`.
    const [id, ext] = [name.slice(0, -3), name.slice(-3).toLowerCase()];
    // Notes sent in this run already have their entry; those with dead links get none, even if the
    // server has a file for them.
    if (files.has(id) || leftOut.has(id)) continue;
    files.set(id, placeholderEntry(ext));
    pass.log.info(`[Init] 发现云端独有笔记，已登记到 manifest: ${id}${ext}`);
  }
  return { ...manifest, files: Object.fromEntries(files) };
}
