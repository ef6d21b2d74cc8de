import { isDeepStrictEqual } from 'node:util';
import { errorMessage } from '../../../../../common/errorMessage';
import { isRecord } from '../../../../../common/isRecord';
import type { NoteItem, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { CodedError } from '../../../../utils/codedError';
import { jsonOrNothing } from '../../../../utils/jsonOrNothing';
import { downloadTextIfThere } from '../../RemoteClient';
import { type IncomingNote, pickFiling } from '../../storage/SyncedNotes';
import { lacksPieces } from '../../textPieces';
import { isFingerprint } from '../../utils/hash';
import { oweAssets } from '../assets/pendingAssets';
import { downloadPreview } from '../assets/previews';
import { downloadAssets } from '../assets/textAssets';
import { hasBuriedSince } from '../manifest/buriedTexts';
import { readExtra, readFiling, readType, typeOfFile } from '../manifest/entryMeta';
import { grewOutOf, losesNames } from '../manifest/lineage';
import { extensionOf, hasLostItsMeta, matchesNoteHash } from '../manifest/manifest';
import type { Pass } from '../Pass';
import { MANIFEST_DANGLING_ENTRY, type SyncTask } from '../planning/tasks';
import { getRemotePath } from '../remoteFolder';

interface Body {
  readonly path: string;
  readonly content: string;
}

export async function downloadNote(pass: Pass, task: SyncTask, entry: SyncManifestEntry): Promise<void> {
  const note = await fetchNote(pass, task, entry);
  if (!note) return;
  store(pass, task, note);
  if (note.note_type === 'whiteboard') await downloadPreview(pass, note.id);
}

/**
 * Takes no text that the index doesn't vouch for. One whose files fail is kept, and they stay owed. Null where this device
 * has the text, and the index has to follow.
 */
export async function fetchNote(
  pass: Pass,
  task: SyncTask,
  entry: SyncManifestEntry,
): Promise<IncomingNote | null> {
  const body = await downloadBody(pass, task, entry);
  const note = buildNote(task, entry, body);
  const isWhiteboard = note.note_type === 'whiteboard';
  // Older phones hashed whiteboards in another way.
  if (!isWhiteboard && isFingerprint(entry.h) && pass.storage.calculateNoteHash(note) !== entry.h) {
    if (!hasIndexGoneBack(pass, task, entry, body)) {
      pass.strays.isAbandoned(body.path, body.content, entry);
      throw refusal(note, '云端正文与同步索引不一致');
    }
    task.repairedEntry = task.localEntry;
    pass.log.info(`[Download] ${note.id}: 正文与已同步本地版本一致，待提交修复旧索引`);
    return null;
  }
  pass.log.info(`[Download] 笔记元数据: created_at=${note.created_at}, title=${note.title}`);
  // A whiteboard has no text until something is drawn. The fingerprint tells it from a file that was cut off.
  const isBlank = note.content === '' && pass.storage.calculateNoteHash(note) === entry.h;
  if (isWhiteboard && !isBlank) checkScene(note);

  try {
    await downloadAssets(pass, note);
  } catch (error) {
    oweAssets(pass, note.id);
    task.assetError = `正文已下载，图片或附件待补全：${errorMessage(error)}`;
  }
  return note;
}

/** A note that was converted elsewhere may lie under the other extension. */
async function downloadBody(
  pass: Pass,
  { fileId, remotePath }: SyncTask,
  entry: SyncManifestEntry,
): Promise<Body> {
  const content = await downloadTextIfThere(pass.client, remotePath);
  if (content !== null) return { path: remotePath, content };

  const path = getRemotePath(pass, fileId, extensionOf(entry) === '.md' ? '.wb' : '.md');
  pass.log.info(`[Download] 原路径不存在，尝试另一扩展名: ${path}`);
  const other = await downloadTextIfThere(pass.client, path);
  if (other === null) throw new CodedError(MANIFEST_DANGLING_ENTRY, `manifest 悬挂条目: ${fileId}`);
  pass.log.info('[Download] 使用另一扩展名下载成功');
  return { path, content: other };
}

function buildNote(task: SyncTask, entry: SyncManifestEntry, { path, content }: Body): IncomingNote {
  const { c, meta } = entry;
  // Nobody vouches for a whiteboard's text. Where it has buried the one that the index names, it must read as the older
  // one, so that the device that has the other keeps that as a version.
  const isOther = path.endsWith('.wb') && !hasLostItsMeta(entry) && !matchesNoteHash(content, entry);
  const t = isOther ? entry.t - 1000 : entry.t;
  const kept = hasLostItsMeta(entry) ? task.expectedLocal : null;
  return {
    id: task.fileId,
    content,
    note_type: readType(meta, path),
    ...(kept ? pickFiling(kept) : readFiling(meta)),
    meta: readExtra(meta),
    is_deleted: 0,
    created_at: kept?.created_at || c || task.expectedLocal?.created_at || t || null,
    // With the placeholder's time, the title that was kept would go up as one that nobody chose.
    updated_at: kept ? null : t || c || null,
  };
}

/** The file is the one that this device last synchronised; only the index was put back to an older state. */
function hasIndexGoneBack(
  pass: Pass,
  task: SyncTask,
  entry: SyncManifestEntry,
  { path, content }: Body,
): boolean {
  const { expectedLocal: note, localEntry, cachedEntry } = task;
  if (!note || note.is_deleted || note.note_type !== 'markdown' || note.content !== content) return false;
  if (entry.ext !== '.md' || typeOfFile(path) !== 'markdown' || entry.t >= note.updated_at) return false;
  return (
    isDeepStrictEqual(localEntry, cachedEntry) && isDeepStrictEqual(pass.storage.getNoteById(note.id), note)
  );
}

function checkScene(note: IncomingNote): void {
  const scene = jsonOrNothing(note.content);
  if (scene === undefined) throw refusal(note, '云端画布 JSON 损坏');
  if (!isRecord(scene) || !Array.isArray(scene.elements)) throw refusal(note, '云端画布缺少 elements');
}

/** Another device may be just sending the note. If none is, only a new upload mends it. */
function refusal({ id, title }: IncomingNote, reason: string): Error {
  const advice = `若一直如此，请在存有“${title || id}”的电脑上编辑它`;
  return new Error(`${reason}，保留本地内容并等待重试。${advice}`);
}

/** The present text stays as a version unless the new one was written in its knowledge. */
function store({ storage, events }: Pass, task: SyncTask, note: IncomingNote): void {
  const { expectedLocal: own, remoteEntry } = task;
  const losesTitle = (note: NoteItem) =>
    remoteEntry && !hasLostItsMeta(remoteEntry) && losesNames(note, remoteEntry.meta);
  storage.transaction(() => {
    if (own && hasOtherWords(own, note) && (losesTitle(own) || !supersedes(task, own, note)))
      storage.keepNoteVersion(own.id, own);
    storage.upsertNote(note, true, own);
  });
  events.emit('localDataChanged', { kind: 'note', syncId: note.id, replaced: own });
}

export function hasOtherWords(own: NoteItem, note: IncomingNote): boolean {
  return own.content !== note.content || own.title !== note.title || own.tags !== note.tags;
}

/**
 * Nothing does so to a text that never reached the server (a deletion sent none, whatever it names) or that another device
 * may have buried there, and no older text does: the server may have been put back to a backup. What was written on such a
 * server is later and yet no successor. Where its entry doesn't tell, it counts as one if it still has all of the text, and
 * a pass has found that in the index.
 */
export function supersedes(
  { localEntry, cachedEntry, remoteEntry, isLocalTextUnseen }: SyncTask,
  own: NoteItem,
  note: IncomingNote,
): boolean {
  if (cachedEntry?.d !== 0 || cachedEntry.h !== localEntry?.h) return false;
  if (hasBuriedSince(remoteEntry, cachedEntry) || (remoteEntry?.t ?? 0) < cachedEntry.t) return false;
  return grewOutOf(remoteEntry, cachedEntry) || !(isLocalTextUnseen || lacksPieces(note, own));
}
