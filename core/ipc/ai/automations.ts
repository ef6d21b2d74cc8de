/*
 * Lists and removes scheduled tasks, looking up the scheduler within toEnvelope at each request,
 * so a missing one becomes a failure answer.
 */
import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { toEnvelope } from '../failures';

/** What the assistant does by itself at given times. */
export function registerAutomations(services: ServiceTable): void {
  const { channels } = getShell();
  const scheduler = () => {
    if (!services.automationScheduler) throw new Error('定时任务服务尚未就绪');
    return services.automationScheduler;
  };

  channels.handle('ai:automations-list', () => toEnvelope(() => scheduler().list()));
  channels.handle('ai:automations-remove', (_sender, id) =>
    toEnvelope(() => {
      // An id may arrive as a number; 7 becomes '7' before the scheduler sees it.
      if (!scheduler().remove(String(id))) throw new Error('没有找到这个定时任务');
      return undefined;
    }),
  );
}
