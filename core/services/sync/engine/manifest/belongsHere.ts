import type { SyncManifest } from '../../../../../common/types/sync/sync';
import { isOn, type Pass } from '../Pass';
import { generateManifest, readSnapshot } from './localManifest';
import { categoryOf, entryOf, noteMetaSignature, SETTINGS_ID } from './manifest';

/** Whether the cache tells of this database, and not of another one or of a later state. */
export async function belongsHere(pass: Pass): Promise<boolean> {
  const cached = await pass.cache.loadLocalManifest();
  if (!cached) return true;
  return pass.cache.isMarked() ? pass.cache.hasMarkOf(cached) : hasGrownOutOf(pass, cached);
}

/**
 * For a database without a mark, which an earlier edition has synchronised: each entry has to be the same here, or to have
 * changed here later. Settings have a time each, by which they are merged anyway.
 */
async function hasGrownOutOf(pass: Pass, cached: SyncManifest): Promise<boolean> {
  const snapshot = await readSnapshot(pass);
  const own = await generateManifest(pass, snapshot, cached, null);
  return Object.entries(cached.files).every(([id, entry]) => {
    if (id === SETTINGS_ID || !isOn(pass, categoryOf(id))) return true;
    const present = entryOf(own, id);
    if (!present) return entry.d === 1 || snapshot.purgedNoteIds.has(id);
    const isSame =
      present.h === entry.h &&
      present.d === entry.d &&
      noteMetaSignature(present) === noteMetaSignature(entry);
    return isSame || present.t > entry.t;
  });
}
