/*
 * Connects the shortcut channels of the settings page to the ShortcutService. All four go through
 * answer, which looks the service up, runs the work and wraps its result as data. A missing
 * service and a failing call both end in attempt, under the Chinese name of the action.
 */
import type { ResultEnvelope } from '../../common/types/result';
import { attempt } from '../services/attempt';
import type { ShortcutService } from '../services/ShortcutService';
import { registerIpcHandlers } from './helpers';

/** How the settings page reads and changes the shortcuts. */
export function registerShortcutHandlers(getShortcutService: () => ShortcutService | undefined): void {
  const answer = <Data>(
    action: string,
    work: (service: ShortcutService) => Promise<Data>,
  ): Promise<ResultEnvelope<Data>> =>
    attempt<ResultEnvelope<Data>>(action, async () => {
      // Looked up within attempt and at each request, so registration may come before the service
      // exists, and its absence becomes an answer.
      const service = getShortcutService();
      if (!service) throw new Error('快捷键服务未初始化');
      return { success: true, data: await work(service) };
    });

  registerIpcHandlers([
    {
      channel: 'shortcut:update',
      handler: (_sender, id, key, action, completeTable) =>
        answer('更新快捷键', (service) => service.updateShortcut(id, key, action, completeTable)),
    },
    {
      channel: 'shortcut:reset',
      handler: (_sender, id) => answer('重置快捷键', (service) => service.resetShortcut(id)),
    },
    {
      channel: 'shortcut:reset-all',
      handler: (_sender, defaults) =>
        answer('重置所有快捷键', (service) => service.resetAllShortcuts(defaults)),
    },
    {
      channel: 'shortcut:get-all',
      handler: () => answer('获取快捷键配置', (service) => service.getAllShortcuts()),
    },
  ]);
}
