import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { toFailure } from '../failures';

const NOT_READY = { success: false, error: '定时任务服务尚未就绪' } as const;

/** What the assistant does by itself at given times. */
export function registerAutomations(services: ServiceTable): void {
  const { channels } = getShell();

  channels.handle('ai:automations-list', () => {
    try {
      const { automationScheduler } = services;
      return automationScheduler ? { success: true, data: automationScheduler.list() } : NOT_READY;
    } catch (error) {
      return toFailure(error);
    }
  });
  channels.handle('ai:automations-remove', (_sender, id) => {
    try {
      if (!services.automationScheduler) return NOT_READY;
      const isRemoved = services.automationScheduler.remove(String(id));
      return isRemoved ? { success: true } : { success: false, error: '没有找到这个定时任务' };
    } catch (error) {
      return toFailure(error);
    }
  });
}
