import type { WidgetItem } from '../../../common/types/widgets/widget';
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import type { WidgetDAO } from '../../dao/WidgetDAO';
import { Approvals } from './Approvals';
import { WidgetStorage } from './WidgetStorage';

/**
 * Stores what another computer has made of a widget. Approvals stay where they were given, so an imported widget that
 * is new here waits for one, also when it comes deleted: it can be restored.
 */
export function storeArrivedWidget(dao: WidgetDAO, widget: WidgetItem): void {
  const approvals = new Approvals(new WidgetStorage(new PluginStorageDAO(dao.manager)));
  dao.inTransaction(() => {
    const isNew = !dao.getWidget(widget.id, { includeDeleted: true });
    dao.upsertWidgetFromSync(widget);
    if (isNew && widget.source === 'import') approvals.setPending(widget.id, true);
  });
}
