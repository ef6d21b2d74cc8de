/*
 * Clears the local images folder of old pictures whose names a search through the stored texts
 * does not find. Cheap checks come first: the daily interval, the categories, the age of the
 * files. Then the stored texts must match the manifest, and only after that does the search run. A
 * completed run sets collectedAt on the pass; one that stops early or fails leaves it, so the next
 * call tries again.
 */
import { existsSync, readdirSync, statSync, unlinkSync } from 'node:fs';
import path from 'node:path';
import { DAY_MS } from '../../../../../common/durations';
import { errorMessage } from '../../../../../common/errorMessage';
import type { SyncManifest } from '../../../../../common/types/sync/sync';
import { fingerprintTodos } from '../manifest/localManifest';
import { entryOf, noteEntries, TODOS_ID } from '../manifest/manifest';
import { isOn, type Pass } from '../Pass';
import { PREVIEW_FOLDER } from './previews';

const SPARED_FOR = 30 * DAY_MS;

/** Deletes old pictures of this device that nothing shows any more, once a day. Those on the server stay. */
export async function gcOrphanImages(pass: Pass, manifest: SyncManifest): Promise<void> {
  const { images, events, now, storage } = pass;
  if (now() - images.collectedAt < DAY_MS) return;
  // What a pass downloads may show a picture that it has found here, before any text says so.
  let isAlone = true;
  const noteNextPass = () => {
    isAlone = false;
  };
  // Registered before the first await, so that a pass which starts during the search is noticed.
  events.once('syncStart', noteNextPass);
  try {
    if (!isOn(pass, 'notes') || !isOn(pass, 'todos')) return;
    const old = listImages(pass, 'images/').filter((image) => isOld(pass, image));
    if (old.length === 0 || !holdsEverything(pass, manifest)) return;
    const search = storage.searchForImages(old.map(nameOf), pass.userDataPath);
    await search.run();
    // Nothing below awaits, so no pass can begin between this check and the last deletion.
    if (!isAlone) return;
    const unnamed = new Set(search.finish());
    // Matching is by bare name: images/a.png and images/whiteboard/a.png share one answer, so they
    // stay or go together.
    for (const image of old) if (unnamed.has(nameOf(image))) remove(pass, image);
    images.collectedAt = now();
  } catch (error) {
    pass.log.error('[GC Images] 失败', error);
  } finally {
    events.off('syncStart', noteNextPass);
  }
}

const nameOf = (image: string) => path.posix.basename(image);

/** A text that hasn't arrived yet may show any of the pictures. */
function holdsEverything({ storage }: Pass, manifest: SyncManifest): boolean {
  const todos = entryOf(manifest, TODOS_ID);
  if (todos && todos.h !== fingerprintTodos(storage.getAllTodos())) return false;
  const notes = storage.getAllNotes();
  return noteEntries(manifest).every(([id, { h }]) => {
    const note = notes.get(id);
    return note !== undefined && storage.calculateNoteHash(note) === h;
  });
}

function listImages(pass: Pass, folder: string): string[] {
  const place = path.join(pass.userDataPath, folder);
  // Preview pictures take their names from ids, not from a reference in a text, so they are kept
  // out of the list.
  if (folder === PREVIEW_FOLDER || !existsSync(place)) return [];
  return readdirSync(place, { withFileTypes: true }).flatMap((entry) => {
    if (entry.isDirectory()) return listImages(pass, `${folder}${entry.name}/`);
    return entry.isFile() ? [folder + entry.name] : [];
  });
}

function isOld({ userDataPath, now }: Pass, image: string): boolean {
  // A file that has vanished since the listing gives undefined and counts as not old. Age runs
  // from the last change: after 29 days a picture is spared, after 30 it is not.
  const status = statSync(path.join(userDataPath, image), { throwIfNoEntry: false });
  return status !== undefined && now() - status.mtimeMs >= SPARED_FOR;
}

/**
 * A file that can't be deleted is logged and left, and the loop goes on to the next.
 */
function remove({ userDataPath, log }: Pass, image: string): void {
  try {
    unlinkSync(path.join(userDataPath, image));
    log.info(`[GC Images] 删除本地孤儿图片: ${image}`);
  } catch (error) {
    log.info(`[GC Images] 跳过: ${image}, ${errorMessage(error)}`);
  }
}
