import type { WidgetItem } from '../../../common/types/widgets/widget';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { APPROVAL_KEYS, Approvals } from './Approvals';
import { WidgetStorage } from './WidgetStorage';

/**
 * For widgets out of a backup: what they may do is what they were allowed on this computer, and those that are new here, or
 * have other code, wait for an approval. Answers whether any does.
 */
export function keepApprovals(restored: DatabaseManager, own: DatabaseManager): boolean {
  const storage = new WidgetStorage(new PluginStorageDAO(restored));
  const ownStorage = new WidgetStorage(new PluginStorageDAO(own));
  for (const key of APPROVAL_KEYS) {
    for (const { widgetId } of storage.findByPrefix(key)) storage.set(widgetId, key, null);
    for (const { widgetId, value } of ownStorage.findByPrefix(key)) storage.set(widgetId, key, value);
  }

  const ownWidgets = new WidgetDAO(own);
  const widgets = new WidgetDAO(restored).listWidgets({ includeDeleted: true });
  const approvals = new Approvals(storage);
  for (const widget of widgets) if (!hasHad(ownWidgets, widget)) approvals.setPending(widget.id, true);
  return widgets.some(({ id, isDeleted }) => !isDeleted && approvals.isPending(id));
}

/** Under a known name a stranger's code would do what the user has allowed another. */
function hasHad(widgets: WidgetDAO, { id, code }: WidgetItem): boolean {
  if (widgets.getWidget(id, { includeDeleted: true })?.code === code) return true;
  return widgets.listVersions(id).some(({ version }) => widgets.getVersion(id, version)?.code === code);
}
