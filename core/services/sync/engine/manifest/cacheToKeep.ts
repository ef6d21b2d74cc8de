import type { SyncManifest } from '../../../../../common/types/sync/sync';
import { isOn, type Pass } from '../Pass';
import { categoryOf } from './manifest';

/**
 * The cache after a pass. It must tell what this device really holds: were it to name a remote version that never arrived,
 * the old local text would count as the only change and overwrite that version. So the entries of categories that are
 * off, and those in `unseen`, stay as they were.
 */
export function cacheToKeep(
  pass: Pick<Pass, 'config'>,
  manifest: SyncManifest,
  previous: SyncManifest | null,
  unseen: ReadonlySet<string> = new Set(),
): SyncManifest {
  const stays = (id: string) => unseen.has(id) || !isOn(pass, categoryOf(id));
  const files = Object.fromEntries([
    ...Object.entries(manifest.files).filter(([id]) => !stays(id)),
    ...Object.entries(previous?.files ?? {}).filter(([id]) => stays(id)),
  ]);
  return { ...manifest, files };
}
