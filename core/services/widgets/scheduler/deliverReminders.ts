import type { WidgetDAO } from '../../../dao/WidgetDAO';
import type { Broadcast } from '../../../utils/windows/broadcast';
import type { ShowNotification } from '../calls/types';
import type { FireReminder } from './WidgetScheduler';

/** A notification for the user, and an event for the frames that show the instance. */
export function deliverReminders(
  dao: WidgetDAO,
  showNotification: ShowNotification,
  broadcast: Broadcast,
): FireReminder {
  return (widgetId, instanceId, { id, title, body, data }) => {
    if (dao.getInstance(instanceId)?.widgetId !== widgetId) return;
    showNotification({ title, body, widgetId, instanceId });
    const payload = { id, title, body, data, at: Date.now() };
    broadcast('widget:event', { instanceId, event: 'schedule', payload });
  };
}
