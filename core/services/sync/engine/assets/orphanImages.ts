import { existsSync, readdirSync, statSync, unlinkSync } from 'node:fs';
import path from 'node:path';
import { DAY_MS } from '../../../../../common/durations';
import { errorMessage } from '../../../../../common/errorMessage';
import type { SyncManifest } from '../../../../../common/types/sync/sync';
import { isImageReferenced } from '../../../images/imageReferences';
import { calculateTodosHash } from '../../utils/hash';
import { entryOf, noteEntries, TODOS_ID } from '../manifest/manifest';
import { isOn, type Pass } from '../Pass';
import { PREVIEW_FOLDER } from './previews';

const SPARED_FOR = 30 * DAY_MS;

/** Deletes old pictures of this device that nothing shows any more. Those on the server stay. */
export function gcOrphanImages(pass: Pass, manifest: SyncManifest): void {
  try {
    if (!isOn(pass, 'notes') || !isOn(pass, 'todos')) return;
    const old = listImages(pass, 'images/').filter((image) => isOld(pass, image));
    if (old.length === 0 || !holdsEverything(pass, manifest)) return;
    const references = pass.storage.getImageReferences();
    for (const image of old) {
      if (!isImageReferenced(path.posix.basename(image), references)) remove(pass, image);
    }
  } catch (error) {
    pass.log.error('[GC Images] 失败', error);
  }
}

/** A text that hasn't arrived yet may show any of the pictures. */
function holdsEverything({ storage }: Pass, manifest: SyncManifest): boolean {
  const todos = entryOf(manifest, TODOS_ID);
  if (todos && todos.h !== calculateTodosHash([...storage.getAllTodos().values()])) return false;
  const notes = storage.getAllNotes();
  return noteEntries(manifest).every(([id, { h }]) => {
    const note = notes.get(id);
    return note !== undefined && storage.calculateNoteHash(note) === h;
  });
}

function listImages(pass: Pass, folder: string): string[] {
  const place = path.join(pass.userDataPath, folder);
  if (folder === PREVIEW_FOLDER || !existsSync(place)) return [];
  return readdirSync(place, { withFileTypes: true }).flatMap((entry) => {
    if (entry.isDirectory()) return listImages(pass, `${folder}${entry.name}/`);
    return entry.isFile() ? [folder + entry.name] : [];
  });
}

function isOld({ userDataPath, now }: Pass, image: string): boolean {
  const status = statSync(path.join(userDataPath, image), { throwIfNoEntry: false });
  return status !== undefined && now() - status.mtimeMs >= SPARED_FOR;
}

function remove({ userDataPath, log }: Pass, image: string): void {
  try {
    unlinkSync(path.join(userDataPath, image));
    log.info(`[GC Images] 删除本地孤儿图片: ${image}`);
  } catch (error) {
    log.info(`[GC Images] 跳过: ${image}, ${errorMessage(error)}`);
  }
}
