import { errorMessage } from '../../../common/errorMessage';
import { requireService } from '../../ipc/failures';
import type { WidgetNotification } from '../../services/widgets/calls/types';
import { WidgetService } from '../../services/widgets/WidgetService';
import { createBroadcast } from '../../utils/windows/broadcast';
import type { Core } from '../Core';

export function wireWidgets(core: Core): void {
  const { services, shell } = core;
  services.widgetService = new WidgetService({
    noteService: requireService(services.noteService),
    todoService: requireService(services.todoService),
    aiService: services.aiService,
    broadcast: createBroadcast(shell),
    showNotification: (notification) => showNotification(notification, core),
  });
  services.widgetService.startScheduler();
}

/** What the program's store has given gets its mends, too. */
export async function updateStoreWidgets({ services }: Core): Promise<void> {
  const { pluginManager: registry, widgetService: widgets } = services;
  // Where either service is absent the update is skipped without an error.
  if (!registry || !widgets) return;
  const entries = await registry.readRegistryFile();
  await widgets.dao.manager.whenWritable(() =>
    widgets.updateFromStore(entries, (entry) => registry.resolveRegistrySourcePath(entry)),
  );
}

/**
 * Whatever the notification holds besides title and body goes to the page as the event's payload
 * when the user clicks.
 */
function showNotification({ title, body, ...source }: WidgetNotification, { shell, mainWindow }: Core): void {
  const onClick = () => {
    if (mainWindow.bringForward()) mainWindow.send('widget:open-instance', source);
  };
  shell.notifications
    .show({ title, body, onClick })
    .catch((error) => console.error('[Widget] 显示通知失败:', errorMessage(error)));
}
