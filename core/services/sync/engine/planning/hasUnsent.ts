/*
 * Builds an index from the present snapshot and compares it with the cached one, entry by entry.
 * Purged notes are checked before that, and widgets only if no entry has news.
 */
import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';
import type { WidgetDAO } from '../../../../dao/WidgetDAO';
import { generateManifest, readSnapshot } from '../manifest/localManifest';
import { categoryOf, entryOf, filingSignature } from '../manifest/manifest';
import { isOn, type Pass } from '../Pass';
import { hasUnsentWidgets } from '../transfer/syncWidgets';

/** Whether the server lacks something of this device, by what both last agreed on. */
export async function hasUnsent(pass: Pass, widgetDAO: WidgetDAO): Promise<boolean> {
  const cached = await pass.cache.loadLocalManifest();
  // Without a settled index nothing shows what the server has, so the answer is yes.
  if (!cached || cached._pendingCommit) return true;
  const snapshot = await readSnapshot(pass);
  if ([...snapshot.purgedNoteIds].some((id) => entryOf(cached, id)?.d === 0)) return true;
  const { files } = await generateManifest(pass, snapshot, cached, null);
  const isNews = ([id, entry]: [string, SyncManifestEntry]) => {
    const known = entryOf(cached, id);
    if (!isOn(pass, categoryOf(id))) return false;
    // A deletion that the index never knew needs no sending; `decideOperation` calls that `same`,
    // too.
    if (!known) return !entry.d;
    return entry.h !== known.h || entry.d !== known.d || filingSignature(entry) !== filingSignature(known);
  };
  return Object.entries(files).some(isNews) || hasUnsentWidgets(pass, widgetDAO);
}
