import type { DatabaseManager } from '../../dao/DatabaseManager';
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { APPROVAL_KEYS, Approvals } from './Approvals';
import { WidgetStorage } from './WidgetStorage';

/**
 * For widgets out of a backup: what they may do is what they were allowed on this computer, and those that are new here wait
 * for an approval. Answers whether there are any.
 */
export function keepApprovals(restored: DatabaseManager, own: DatabaseManager): boolean {
  const storage = new WidgetStorage(new PluginStorageDAO(restored));
  const ownStorage = new WidgetStorage(new PluginStorageDAO(own));
  for (const key of APPROVAL_KEYS) {
    for (const { widgetId } of storage.findByPrefix(key)) storage.set(widgetId, key, null);
    for (const { widgetId, value } of ownStorage.findByPrefix(key)) storage.set(widgetId, key, value);
  }

  const list = (manager: DatabaseManager) => new WidgetDAO(manager).listWidgets({ includeDeleted: true });
  const known = new Set(list(own).map(({ id }) => id));
  const newcomers = list(restored).filter(({ id }) => !known.has(id));
  const approvals = new Approvals(storage);
  for (const { id } of newcomers) approvals.setPending(id, true);
  return newcomers.some(({ isDeleted }) => !isDeleted);
}
