/*
 * Turns the calls of the plugin API into handlers for cards and drawer. `succeeds` is the common
 * path: it awaits an answer and makes a log entry, an error toast and `false` out of a refusal or
 * a rejection. Install, uninstall and toggle run through `act`, which adds the pending mark, the
 * success toast and the reload; commands have a mark of their own and don't reload.
 */
import { useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import {
  disablePlugin,
  enablePlugin,
  executePluginCommand,
  installPlugin,
  openPluginFolder,
  openPluginsDirectory,
  uninstallPlugin,
} from '../../api/plugins';
import { confirmAction } from '../../ui/notify/notify';
import type { ToastActions } from '../../ui/notify/useSnackbar';
import type { PendingStoreAction } from '../../ui/storeCards/storeEntries';

interface Answer {
  readonly success: boolean;
  readonly error?: string;
}

const LAST_COPY = {
  title: '卸载插件',
  message: '这个插件不是从商店安装的。它的文件夹会从电脑上删除，无法恢复。',
  confirmText: '卸载',
  danger: true,
} as const;

export type PluginActions = ReturnType<typeof usePluginActions>;

/** What the buttons of the store do. Each tells its outcome in a toast, and none fails. */
export function usePluginActions(
  toast: ToastActions,
  reload: () => Promise<void>,
  canBeHadAgain: (id: string) => boolean,
) {
  // Keyed by plugin, so that several can be busy at once. Each change makes a new map, since React
  // wouldn't notice a change within the old one.
  const [pending, setPending] = useState<ReadonlyMap<string, PendingStoreAction>>(new Map());
  const [runningCommandId, setRunningCommandId] = useState<string | null>(null);

  // `refusal` is the text for an answer that says no without a reason, `fallback` the one for an
  // error without a message.
  const succeeds = async (request: Promise<Answer>, logged: string, fallback: string, refusal = fallback) => {
    try {
      const answer = await request;
      if (!answer.success) throw new Error(answer.error || refusal);
      return true;
    } catch (error) {
      console.error(logged, error);
      toast.showError(null, errorMessage(error) || fallback);
      return false;
    }
  };

  const act = async (
    id: string,
    kind: PendingStoreAction,
    request: (id: string) => Promise<Answer>,
    done: string,
  ) => {
    setPending((last) => new Map(last).set(id, kind));
    if (await succeeds(request(id), `执行插件操作失败: ${id}`, '操作失败')) {
      toast.showSuccess(done);
      await reload();
    }
    // Reached after a failure too, since `succeeds` doesn't reject. After a success the mark
    // outlasts the reload, so the button stays busy until the lists are new.
    setPending((last) => new Map([...last].filter(([other]) => other !== id)));
  };

  const uninstall = async (id: string) => {
    if (canBeHadAgain(id) || (await confirmAction(LAST_COPY)))
      await act(id, 'uninstall', uninstallPlugin, '插件已卸载');
  };

  const runCommand = async (id: string, commandId: string) => {
    setRunningCommandId(commandId);
    const request = executePluginCommand(id, commandId);
    if (await succeeds(request, '执行插件命令失败', '执行命令失败', '命令执行失败'))
      toast.showSuccess('命令已执行');
    setRunningCommandId(null);
  };

  return {
    /** For a card. */
    handlersOf: (pluginId: string) => ({
      pendingAction: pending.get(pluginId),
      // The handlers act on the id they are given; `pluginId` only looks up the mark.
      onInstall: (id: string) => act(id, 'install', installPlugin, '插件安装成功'),
      onUninstall: uninstall,
      // `isEnabled` is the wanted state, not the present one.
      onEnableToggle: (id: string, isEnabled: boolean) =>
        isEnabled
          ? act(id, 'toggle', enablePlugin, '插件已启用')
          : act(id, 'toggle', disablePlugin, '插件已禁用'),
    }),
    /** What the drawer needs besides. */
    drawerHandlers: {
      runningCommandId,
      onExecuteCommand: runCommand,
      onOpenFolder: (id: string) => succeeds(openPluginFolder(id), '打开插件目录失败', '打开插件目录失败'),
    },
    openDirectory: () => succeeds(openPluginsDirectory(), '打开插件开发目录失败', '打开插件开发目录失败'),
  };
}
