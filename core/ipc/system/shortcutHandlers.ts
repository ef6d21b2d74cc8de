/*
 * Answers the shortcut channels by looking up the ShortcutService for each request and turning
 * what it throws into a failure value. Recording a key pauses the system-wide shortcuts, and the
 * end of the recording page resumes them just as a request would. The watch on that page is the
 * one piece of state kept between requests.
 */
import { attemptData } from '../../services/attempt';
import type { ShortcutService } from '../../services/shortcuts/ShortcutService';
import type { DesktopWindow } from '../../shell';
import { registerIpcHandlers } from '../helpers';
import { onPageEnd } from '../onPageEnd';

/** How the settings page reads and changes the shortcuts. */
export function registerShortcutHandlers(getShortcutService: () => ShortcutService | undefined): void {
  const answer = <Data>(action: string, work: (service: ShortcutService) => Promise<Data>) =>
    attemptData(action, () => {
      // The lookup happens inside the attempt, so a missing service also reaches the page as a
      // failure value and not as a rejected request.
      const service = getShortcutService();
      if (!service) throw new Error('快捷键服务未初始化');
      return work(service);
    });

  /** How to stop waiting for the end of the page that records. */
  let stopWatching: (() => void) | undefined;
  const setRecording = (window: DesktopWindow, isRecording: boolean) => {
    // Drops the former watch before setting a new one, so that starting twice leaves no listener
    // behind. When the watched page ends, this same function runs with false, which clears the
    // watch and resumes the keys.
    stopWatching?.();
    stopWatching = isRecording ? onPageEnd(window, () => void setRecording(window, false)) : undefined;
    return answer('暂停或恢复全局快捷键', (service) => service.setPaused(isRecording).then(() => undefined));
  };

  registerIpcHandlers([
    {
      channel: 'shortcut:update',
      handler: async (_sender, id, key, action, table) => {
        const updated = await answer('更新快捷键', (service) =>
          service.updateShortcut(id, key, action, table),
        );
        // Asked once the update is through, since the refusal shows when the service tries to take
        // the new key. A failed update is passed on as it is, and keyRefused is absent unless it
        // is true.
        const isRefused = updated.success && updated.data && getShortcutService()?.isRefused(updated.data);
        return isRefused ? { ...updated, keyRefused: true } : updated;
      },
    },
    {
      channel: 'shortcut:set-recording',
      handler: ({ window }, isRecording) => setRecording(window, isRecording),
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
